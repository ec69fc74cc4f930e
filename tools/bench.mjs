/** Runs `tools/bench/*.ts`, or only the named ones: `npm run bench -- login`. */
import { execFileSync } from "node:child_process";
import { readdirSync } from "node:fs";

// Build first, so that the current client is measured.
await import("./build.mjs");
const wanted = process.argv.slice(2);
for (const file of readdirSync("tools/bench").filter((name) => name.endsWith(".ts")))
  if (wanted.length === 0 || wanted.some((name) => file.startsWith(name)))
    // Run each benchmark in a process of its own, because it would otherwise slow down the next one.
    execFileSync(process.execPath, ["--import", "tsx", `tools/bench/${file}`], { stdio: "inherit" });
