/** Runs everything that a change must pass. */
import { execFileSync, spawn } from "node:child_process";
import { existsSync, mkdirSync, readFileSync, rmSync } from "node:fs";
import { BROWSER_ADVICE, findChromium, installChromium } from "./chromium.mjs";
import { installPackages } from "./install.mjs";

installPackages();
installChromium();
execFileSync(process.execPath, ["--import", "tsx", "tools/types/main.ts"], { stdio: "inherit" });

const results = ".cache/tests";
rmSync(results, { recursive: true, force: true });
mkdirSync(results, { recursive: true });

// Leave out color codes in a log.
if (!process.stdout.isTTY) process.env.NO_COLOR = "1";
const failed = [];
const started = Date.now();

/** Runs one of the project's tools, and shows its output once it is done. */
function run(title, script, ...args) {
  const begin = Date.now();
  return new Promise((resolve) => {
    const child = spawn(process.execPath, [`node_modules/${script}`, ...args], {
      stdio: ["ignore", "pipe", "pipe"],
    });
    const printed = [];
    child.stdout.on("data", (part) => printed.push(part));
    child.stderr.on("data", (part) => printed.push(part));
    child.on("close", (code) => {
      const seconds = ((Date.now() - begin) / 1000).toFixed(1);
      console.log(`\n${code === 0 ? "✓" : "✗"} ${title} (${seconds} s)`);
      if (code !== 0) failed.push(title);
      const text = Buffer.concat(printed).toString().trim();
      if (text) console.log(text);
      resolve();
    });
  });
}

const vitest = (title, name, ...args) =>
  run(
    title,
    "vitest/vitest.mjs",
    "run",
    "--reporter=default",
    "--reporter=json",
    `--outputFile=${results}/${name}.json`,
    ...args,
  );

// Build first, because this creates the resources that the tests read. Types and lint are checked at the same
// time, because the build only needs one core.
const built = run("build", "vite/bin/vite.js", "build", "--logLevel", "warn");
const checks = [
  run("types", "typescript/bin/tsc", "--noEmit"),
  run("lint", "@biomejs/biome/bin/biome", "check", "--error-on-warnings", "."),
];
await built;
await Promise.all([...checks, vitest("tests in Node", "node")]);
if (findChromium())
  await vitest("tests in the browser", "browser", "--config", "tests/browser/vitest.config.ts");
else {
  console.log(`\n✗ tests in the browser\nNo browser found. ${BROWSER_ADVICE}`);
  failed.push("tests in the browser");
}

const totals = ["node", "browser"].map((name) => {
  const file = `${results}/${name}.json`;
  return existsSync(file) ? JSON.parse(readFileSync(file, "utf8")) : {};
});
const sum = (key) => totals.reduce((count, total) => count + (total[key] ?? 0), 0);
console.log(`\n${((Date.now() - started) / 1000).toFixed(0)} s`);
if (failed.length > 0) console.log(`Failed: ${failed.join(", ")}`);
console.log(`${sum("numPassedTests")} passed, ${sum("numFailedTests")} failed`);
process.exit(failed.length > 0 ? 1 : 0);
