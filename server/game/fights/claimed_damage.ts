import type { GamePlayer } from "#scripts/entity/game_player";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { fightStage } from "./arranged_fights";
import { renewBlessings } from "./claimed_victory";

/** A client's fight may go so many times better than the one that the services try. */
export const LUCKY = 4;

/** The most that is believed of somebody of that power, whose tried fight went so. */
type Limit = (tried: number, power: number) => number;

const plain: Limit = (tried, power) => LUCKY * Math.max(tried, power);

/** What to believe of the damage that a client claims to have done to a boss. */
export function believedDamage(
  claimed: number,
  fightId: number,
  stageId: number,
  record: GamePlayer,
  limit: Limit = plain,
) {
  let power = 0;
  const prepare = (player: GamePlayer) => {
    renewBlessings(player);
    power = fightingPower(player);
  };
  const tried = fightStage(fightId, stageId, record, { prepare }).FightDamage;
  return Math.round(Math.min(Math.max(0, claimed), limit(tried, power)));
}
