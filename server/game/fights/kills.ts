import type { Player } from "../player";
import { happened } from "../quest_book";
import type { FightCheck } from "./fight_checks";

/**
 * Goals count the enemies of every fight, as the client does. A stage has no more enemies than it lists. True when a goal
 * is reached by that.
 */
export const countKills = ({ record }: Player, { stage, kills }: Pick<FightCheck, "stage" | "kills">) =>
  happened(record, "kill_enemy_count", Math.min(kills, stage.UnitIDs.split(";").length));
