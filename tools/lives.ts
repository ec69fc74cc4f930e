/**
 * Lets simulated players live on the services, all in one world, and prints how far everything has grown and where it
 * stood still: `npx tsx tools/lives.ts 365` lets all of them live for a year, `npx tsx tools/lives.ts keen whale 60`
 * one of them and somebody who buys every pack; `WORLD=2` in front of it is another world. Their diaries and the
 * services' folders of every seventh day stay in `.cache/lives/`, so there may be one run at a time in each world;
 * `tools/see.ts live:21` enters the game there.
 * `npx tsx tools/lives.ts lay 365` finds how strong the monsters have to be (`tools/lay.ts`).
 */
import { spawnSync } from "node:child_process";
import { join } from "node:path";
import { build } from "vite";
import { ownPlaces } from "./built_tests";
import { home, ids, usual } from "./lives/folders";

const words = process.argv.slice(2);
const names = ["lay", ...Object.keys(ids)].filter((name) => words.includes(name));
const days = words.find(Number) ?? "120";

// Built into one file, and with room for what a fight leaves behind, they live a third faster.
await build({
  configFile: false,
  logLevel: "error",
  publicDir: false,
  plugins: [ownPlaces()],
  build: {
    ssr: join(import.meta.dirname, "lives/live.ts"),
    target: "node20",
    outDir: home,
    emptyOutDir: false,
  },
});
const { status } = spawnSync(
  process.execPath,
  ["--max-semi-space-size=64", join(home, "live.js"), days, ...(names.length > 0 ? names : usual)],
  { stdio: "inherit" },
);
process.exitCode = status ?? 1;
