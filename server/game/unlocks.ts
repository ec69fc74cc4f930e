import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp } from "#scripts/entity/player_props";
import {
  areConditionsMet,
  FIRST_GATED_SERVER_ROW,
  isConditionMet,
  isServerOldEnough,
  type UnlockContext,
} from "#scripts/game_data/rules/unlocks";
import { AppConst } from "#scripts/protocol/app_const";
import { getPlayerGuildLevel } from "./guild/guild_levels";
import { getVipLevelRow } from "./shop/vip_level";
import { getSetting, gloopBook, tables, unlockRules } from "./tables";

/** A class instead of an object with closures, because some forty are created with each change. */
class RecordUnlockContext implements UnlockContext {
  readonly now = clock.now();

  constructor(readonly record: GamePlayer) {}

  isMainQuestDone(id: number) {
    return isQuestDone(this.record, id);
  }

  getVipLevel() {
    return getVipLevelRow(this.record).Level;
  }

  getGuildLevel() {
    return getPlayerGuildLevel(this.record);
  }

  getGloopQuality(id: number) {
    return gloopBook.getField(id, "quality");
  }
}

export function isUnlocked(record: GamePlayer, key: string) {
  const rule = unlockRules.getOne(key);
  const context = new RecordUnlockContext(record);
  const firstGatedServer = getSetting(FIRST_GATED_SERVER_ROW);
  return (
    rule !== undefined &&
    isServerOldEnough(context, rule, firstGatedServer) &&
    areConditionsMet(context, rule)
  );
}

/** Whether a condition with its argument is met, such as "MainFieldState:220101015". */
export const isMet = (record: GamePlayer, condition: string) =>
  isConditionMet(new RecordUnlockContext(record), condition);

/** Whether a property is still locked, because another one hasn't reached the required level. */
export function isPropertyLocked(record: GamePlayer, property: string) {
  const rule = unlockRules.getOne(property);
  if (!rule) return false;
  const [requiredProperty, level] = rule.UnlockCondition.split(":");
  return (getPlayerProp(record, requiredProperty)?.Level ?? 0) < Number(level);
}

/** Whether a main quest is done. Main quests follow one another, and the record only holds the latest. */
function isQuestDone(record: GamePlayer, id: number) {
  const quests = record.GameSimpleTaskManager.values();
  const main = quests.find((task) => tables.TaskConfigData.isTaskType(task.ID, AppConst.TaskType.Main));
  if (!main || main.ID !== id) return main !== undefined && main.ID > id;
  return main.getReward > 0 || main.count >= (tables.TaskConfigData.getField(id, "count") ?? 0);
}
