import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import type { Players } from "../players";
import { stepOf } from "./inhabitant_record";

/*
 * How strong the players are, as the inhabitants follow them. It is taken once a day, so that everybody stays who he
 * is until the evening, also over a restart.
 */

declare module "../shared_book" {
  interface SharedSlots {
    /** By player: steps of the robots' table. */
    paces: { day: number; steps: Record<number, number> };
  }
}

/** So much of a player's lead the inhabitants make up for in a day: whoever makes a leap enjoys it for some days. */
const CATCH_UP = 0.7;

export interface Pace {
  player: number;
  step: number;
}

/** The weakest first. */
export function pacesOf(players: Players, day: number): readonly Pace[] {
  const known = players.shared.look("paces");
  const steps = known?.day === day ? known.steps : followed(players, known?.steps ?? {});
  if (known?.day !== day)
    Object.assign(
      players.shared.open("paces", () => ({ day, steps })),
      { day, steps },
    );
  return Object.entries(steps)
    .map(([player, step]) => ({ player: Number(player), step }))
    .sort((a, b) => a.step - b.step);
}

function followed(players: Players, before: Readonly<Record<number, number>>): Record<number, number> {
  const steps = players.all().map(({ id, record }) => {
    const step = stepOf(fightingPower(record));
    const last = before[id] ?? step;
    return [id, last + CATCH_UP * (step - last)];
  });
  return Object.fromEntries(steps);
}
