import type { GamePlayer } from "#scripts/entity/game_player";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { fightStage } from "./arranged_fights";

/** A client's fight may go so many times better than the one that the services try. */
const LUCKY = 4;

/** What to believe of the damage that a client claims to have done to a boss. */
export function believedDamage(claimed: number, fightId: number, stageId: number, record: GamePlayer) {
  const tried = fightStage(fightId, stageId, record).FightDamage;
  const most = LUCKY * Math.max(tried, fightingPower(record));
  return Math.round(Math.min(Math.max(0, claimed), most));
}
