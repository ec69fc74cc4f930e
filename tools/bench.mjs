/** Runs `tools/bench/*.ts`, or those whose names are given: `npm run bench -- login`. */
import { readdirSync } from "node:fs";

// What is measured is the client as it is now.
await import("./build.mjs");
const { register } = await import("tsx/esm/api");
register();
const wanted = process.argv.slice(2);
for (const file of readdirSync("tools/bench").filter((name) => name.endsWith(".ts")))
  if (wanted.length === 0 || wanted.some((name) => file.startsWith(name))) await import(`./bench/${file}`);
