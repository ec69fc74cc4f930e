/**
 * Tries the game on a late day: a keen player on the morning of that day, in the real client, over a real
 * port and with a fast clock.
 *
 * - `npx tsx tools/try_late_game.ts 45`: all fights on day 45 that a player can start alone
 * - `npx tsx tools/try_late_game.ts payer 21 road "guild boss"`: another player, and only these fights
 * - `npx tsx tools/play_steps.ts live:45 enter`: lets you play as the keen player yourself
 *
 * `road` is the main line, without any input.
 */
import { spawnSync } from "node:child_process";
import { simulateUntil } from "./simulation/enter";
import { playerIds } from "./simulation/folders";

const args = process.argv.slice(2);
const playerName = args.find((word) => word in playerIds) ?? "keen";
const day = args.find(Number) ?? "45";
const modes = args.filter((word) => word !== playerName && word !== day);

const savedGame = {
  LIFE: simulateUntil(playerName, Number(day)),
  PLAYER: String(playerIds[playerName]),
  MODES: modes.join() || "all",
};
const test = ["node_modules/vitest/vitest.mjs", "run", "tests/late/late_days.test.ts"];
const { status } = spawnSync(process.execPath, test, {
  stdio: "inherit",
  env: { ...process.env, ...savedGame },
});
process.exitCode = status ?? 1;
