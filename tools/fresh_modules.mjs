/** Many test files share a process; to each of them it looks as if it were alone. */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, resolve } from "node:path";
import { compileFunction, constants } from "node:vm";
import * as vitest from "vitest";

const { vi } = vitest;
const fromProject = createRequire(import.meta.url);
const compiled = new Map();

/** Milliseconds: a busy machine takes its time. */
const PATIENCE = 20_000;
const { waitFor } = vi;
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === "number" ? options : { timeout: PATIENCE, ...options });

/** Runs a built test file with modules of its own. Only their code is shared: most of the time went into reading it. */
export function runAnew(testFile) {
  const modules = new Map([["vitest", vitest]]);
  const math = repeatableMath();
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
  load(testFile);
}

/** Every run has the same luck, so that none fails by chance. Vitest itself keeps the real one. */
function repeatableMath() {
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

/** What the game and its tests change beyond their own modules. */
const shared = [globalThis, String.prototype].map((owner) => ({ owner, usual: membersOf(owner) }));

function membersOf(owner) {
  const members = Object.entries(Object.getOwnPropertyDescriptors(owner));
  return Object.fromEntries(members.filter(([name]) => !name.startsWith("__vitest")));
}

/** Ends the timers of the file before, and takes back what it changed. */
export function clearTraces() {
  for (const timer of timers) clearTimeout(timer);
  timers.clear();
  vi.unstubAllGlobals();
  vi.resetModules();
  forgetMocks();
  for (const { owner, usual } of shared) {
    for (const name in membersOf(owner)) if (!Object.hasOwn(usual, name)) delete owner[name];
    Object.defineProperties(owner, usual);
  }
}

/**
 * Vitest keeps all mocks for as long as its process runs, and each of them holds the whole game that it was made in.
 * This leans on how it keeps them, so `package.json` names its exact version.
 */
function forgetMocks() {
  const { forEach } = Set.prototype;
  Set.prototype.forEach = function () {
    this.clear();
  };
  vi.clearAllMocks();
  Set.prototype.forEach = forEach;
}
