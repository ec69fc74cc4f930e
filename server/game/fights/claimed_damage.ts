import type { GamePlayer } from "#scripts/entity/game_player";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { fightStage } from "./arranged_fights";
import { renewBlessings } from "./claimed_victory";

/** How a boss counts what he takes. */
interface Scale {
  /** A client's fight may go so many times better than the one that the services try. */
  luck: number;
  /** What somebody of that power is believed in any case. */
  leastFor(power: number): number;
}

const PLAIN: Scale = { luck: 4, leastFor: (power) => power };

/** What to believe of the damage that a client claims to have done to a boss. */
export function believedDamage(
  claimed: number,
  fightId: number,
  stageId: number,
  record: GamePlayer,
  { luck, leastFor }: Scale = PLAIN,
) {
  let power = 0;
  const prepare = (player: GamePlayer) => {
    renewBlessings(player);
    power = fightingPower(player);
  };
  const tried = fightStage(fightId, stageId, record, { prepare }).FightDamage;
  const most = luck * Math.max(tried, leastFor(power));
  return Math.round(Math.min(Math.max(0, claimed), most));
}
