/** Lets many test files share a process, although each behaves as if it were alone. */
import { existsSync, readFileSync } from "node:fs";
import { createRequire, SourceMap } from "node:module";
import { dirname, resolve } from "node:path";
import { compileFunction, constants } from "node:vm";
import * as vitest from "vitest";

const { vi } = vitest;
const fromProject = createRequire(import.meta.url);
const compiled = new Map();

/** Timeout of `vi.waitFor`. A busy machine needs more than the default. */
const TIMEOUT_MS = 20_000;
const { waitFor } = vi;
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === "number" ? options : { timeout: TIMEOUT_MS, ...options });

/** Restores what the mocks of the current test file have replaced. */
let restoreMocks = () => {};

/**
 * Runs a built test file with its own modules. Shares only compiled code, because parsing takes longest. The
 * file gets its own mocks as well: Vitest keeps all mocks as long as its process runs, and each holds the
 * whole game in which it was created.
 */
export function runAnew(testFile, mocksFile) {
  const modules = new Map();
  const math = createRepeatableMath();
  const load = (file) => {
    let exports = modules.get(file);
    if (!exports) {
      exports = {};
      modules.set(file, exports);
      const find = (name) => (name.startsWith(".") ? load(resolve(dirname(file), name)) : fromProject(name));
      compile(file)(exports, (name) => modules.get(name) ?? find(name), math);
    }
    return exports;
  };
  const mocks = load(mocksFile);
  restoreMocks = mocks.restoreAllMocks;
  modules.set("vitest", { ...vitest, vi: { ...vi, ...mocks } });
  load(testFile);
}

/**
 * Returns a `Math` whose random numbers are the same in every run, so that no test fails by chance. Vitest
 * keeps the real one.
 */
function createRepeatableMath() {
  let state = 20_261_224;
  const random = () => {
    state = (48_271 * state) % 0x7fffffff;
    return state / 0x7fffffff;
  };
  return Object.create(Math, { random: { value: random, writable: true, configurable: true } });
}

function compile(file) {
  let code = compiled.get(file);
  if (!code) {
    code = compileFunction(`"use strict"; ${readFileSync(file, "utf8")}`, ["exports", "require", "Math"], {
      filename: file,
      importModuleDynamically: constants.USE_MAIN_CONTEXT_DEFAULT_LOADER,
    });
    compiled.set(file, code);
  }
  return code;
}

/** Source maps by path of the built file. Loaded on demand, because the game's map takes 80 MB. */
const sourceMaps = new Map();

/** Converts a position in a built file to the one in its source. Built files are deleted after the run. */
function findSource(position, file, line, column) {
  // The bundler's own code has no map. Its functions are in the stack of every error while modules load.
  if (!compiled.has(file) || !existsSync(`${file}.map`)) return position;
  const map = sourceMaps.get(file) ?? new SourceMap(JSON.parse(readFileSync(`${file}.map`, "utf8")));
  sourceMaps.set(file, map);
  const { originalSource, originalLine, originalColumn } = map.findEntry(line - 1, column - 1);
  if (!originalSource) return position;
  return `${resolve(dirname(file), originalSource)}:${originalLine + 1}:${originalColumn + 1}`;
}

const { prepareStackTrace } = Error;
Error.prepareStackTrace = (error, calls) =>
  prepareStackTrace(error, calls).replace(/((?:\/|\w:\\).*):(\d+):(\d+)/g, findSource);

const timers = new Set();
for (const name of ["setTimeout", "setInterval"]) {
  const start = globalThis[name];
  const remember = (...args) => {
    const timer = start(...args);
    timers.add(timer);
    return timer;
  };
  globalThis[name] = Object.assign(remember, start);
}

/** Objects outside the modules that the game and its tests change, with their original members. */
const shared = [globalThis, String.prototype].map((owner) => ({ owner, originals: getMembers(owner) }));

function getMembers(owner) {
  const members = Object.entries(Object.getOwnPropertyDescriptors(owner));
  return Object.fromEntries(members.filter(([name]) => !name.startsWith("__vitest")));
}

/** Ends the timers of the previous test file, and reverts what it changed. */
export function undoTestFile() {
  for (const timer of timers) clearTimeout(timer);
  timers.clear();
  vi.unstubAllGlobals();
  vi.resetModules();
  restoreMocks();
  restoreMocks = () => {};
  for (const { owner, originals } of shared) {
    for (const name in getMembers(owner)) if (!Object.hasOwn(originals, name)) delete owner[name];
    Object.defineProperties(owner, originals);
  }
}
