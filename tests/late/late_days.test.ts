import "#scripts/client_core/main";
import { join } from "node:path";
import { expect, it } from "vitest";
import { enterLate } from "./late_game";
import { modes, tryMode } from "./modes";

/** Somebody keen, as the services kept him on his 45th day. */
const STORED = join(import.meta.dirname, "day45");

/** `tools/late.ts` names others. */
const { LIFE = STORED, PLAYER, MODES = "road,guild boss,arena,race" } = process.env;
const names = MODES === "all" ? Object.keys(modes) : MODES.split(",");

it("every fight of a late player counts and ends in time", { timeout: 600_000 }, async () => {
  const late = await enterLate(LIFE, { id: Number(PLAYER) || undefined, hour: 11 });
  const faults: Record<string, string[]> = {};
  for (const name of names) {
    const trial = await tryMode(late, name);
    if (trial.faults.length > 0) faults[name] = trial.faults;
    if (LIFE !== STORED)
      console.info(`${name}: ${trial.faults.join(", ") || "good"}; ${trial.seconds} s, ${trial.seen}`);
  }
  expect(faults).toEqual({});
});
