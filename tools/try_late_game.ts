/**
 * Tries the game on a late day: a keen player on the morning of that day, in the real client, over a real
 * port and with a fast clock.
 *
 * - `npx tsx tools/try_late_game.ts 45`: every kind of fight on day 45
 * - `npx tsx tools/try_late_game.ts payer 21 road "guild boss"`: another player, and only these fights
 * - `npx tsx tools/play_steps.ts live:45 enter`: plays as the keen player yourself
 *
 * `road` is the main line, without any input.
 */
import { spawnSync } from "node:child_process";
import { simulateUntil } from "./simulation/enter";
import { ids } from "./simulation/folders";

const words = process.argv.slice(2);
const who = words.find((word) => word in ids) ?? "keen";
const day = words.find(Number) ?? "45";
const modes = words.filter((word) => word !== who && word !== day);

const past = {
  LIFE: simulateUntil(who, Number(day)),
  PLAYER: String(ids[who]),
  MODES: modes.join() || "all",
};
const test = ["node_modules/vitest/vitest.mjs", "run", "tests/late/late_days.test.ts"];
const { status } = spawnSync(process.execPath, test, {
  stdio: "inherit",
  env: { ...process.env, ...past },
});
process.exitCode = status ?? 1;
