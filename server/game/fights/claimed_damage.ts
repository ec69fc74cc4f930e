import type { GamePlayer } from "#scripts/entity/game_player";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { fightStage } from "./arranged_fights";
import { renewBlessings } from "./claimed_victory";

/** A client's fight may go so many times better than the one that the services try. */
const LUCKY = 4;

/** What to believe of the damage that a client claims to have done to a boss. */
export function believedDamage(claimed: number, fightId: number, stageId: number, record: GamePlayer) {
  let power = 0;
  const prepare = (player: GamePlayer) => {
    renewBlessings(player);
    power = fightingPower(player);
  };
  const tried = fightStage(fightId, stageId, record, { prepare }).FightDamage;
  const most = LUCKY * Math.max(tried, power);
  return Math.round(Math.min(Math.max(0, claimed), most));
}
