import type { Player } from "../player";
import { advanceQuests } from "../quest_progress";
import type { FightCheck } from "./fight_checks";

/**
 * Counts the defeated enemies for the player's quests, as the client does, up to the number of enemies in the
 * stage. Returns whether this has completed a quest.
 */
export const countKills = ({ record }: Player, { stage, kills }: Pick<FightCheck, "stage" | "kills">) =>
  advanceQuests(record, "kill_enemy_count", Math.min(kills, stage.UnitIDs.split(";").length));
