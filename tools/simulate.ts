/**
 * Simulates players on the server, all in one world, and prints how far everything has grown and where it has
 * stalled.
 *
 * - `npx tsx tools/simulate.ts 365`: keen, casual and paying players, and some who join later, for a year
 * - `npx tsx tools/simulate.ts keen whale 60`: one of them, and one who buys every pack
 * - `npx tsx tools/simulate.ts lay 365`: finds how strong the monsters have to be (`tools/balance_levels.ts`)
 * - `npx tsx tools/play_steps.ts live:21 enter`: opens the game as the keen player on day 21
 *
 * With `WORLD=2` in front, it uses another world. The players' diaries and copies of the server's data, from
 * every seventh day and the last one, stay in `.cache/lives/`, so only one run at a time is possible in each
 * world.
 */
import { spawnSync } from "node:child_process";
import { join } from "node:path";
import { build } from "vite";
import { keepSourcePaths } from "./built_tests";
import { cacheFolder, defaultNames, playerIds } from "./simulation/folders";

const args = process.argv.slice(2);
const names = ["lay", ...Object.keys(playerIds)].filter((name) => args.includes(name));
const days = args.find(Number) ?? "120";

// Build everything into one file, and allow enough memory for what a fight leaves behind. This makes the
// simulation a third faster.
await build({
  configFile: false,
  logLevel: "error",
  publicDir: false,
  plugins: [keepSourcePaths()],
  build: {
    ssr: join(import.meta.dirname, "simulation/live.ts"),
    target: "node20",
    outDir: cacheFolder,
    emptyOutDir: false,
  },
});
const { status } = spawnSync(
  process.execPath,
  [
    "--max-semi-space-size=64",
    join(cacheFolder, "live.js"),
    days,
    ...(names.length > 0 ? names : defaultNames),
  ],
  { stdio: "inherit" },
);
process.exitCode = status ?? 1;
