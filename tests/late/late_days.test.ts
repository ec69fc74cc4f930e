import "#scripts/client_core/main";
import { join } from "node:path";
import { expect, it } from "vitest";
import { continueSavedGame } from "./late_game";
import { modes, tryMode } from "./modes";

/** Path of a copy of the server's data, saved on the 45th day of an active player. */
const SAVED_GAME = join(import.meta.dirname, "day45");

/** Settings of this test. `tools/try_late_game.ts` overrides the defaults. */
const { LIFE = SAVED_GAME, PLAYER, MODES = "road,guild boss,arena,race" } = process.env;
const modeNames = MODES === "all" ? Object.keys(modes) : MODES.split(",");

it("fights end in time and have an effect", { timeout: 600_000 }, async () => {
  const lateGame = await continueSavedGame(LIFE, { id: Number(PLAYER) || undefined, hour: 11 });
  const faults: Record<string, string[]> = {};
  for (const name of modeNames) {
    const trial = await tryMode(lateGame, name);
    if (trial.faults.length > 0) faults[name] = trial.faults;
    if (LIFE !== SAVED_GAME)
      console.info(`${name}: ${trial.faults.join(", ") || "good"}; ${trial.seconds} s, ${trial.seen}`);
  }
  expect(faults).toEqual({});
});
