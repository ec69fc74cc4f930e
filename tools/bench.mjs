/** Runs `tools/bench/*.ts`, or those whose names are given: `npm run bench -- login`. */
import { execFileSync } from "node:child_process";
import { readdirSync } from "node:fs";

// What is measured is the client as it is now.
await import("./build.mjs");
const wanted = process.argv.slice(2);
for (const file of readdirSync("tools/bench").filter((name) => name.endsWith(".ts")))
  if (wanted.length === 0 || wanted.some((name) => file.startsWith(name)))
    // A process of its own for each: what one measures would slow down the next.
    execFileSync(process.execPath, ["--import", "tsx", `tools/bench/${file}`], { stdio: "inherit" });
