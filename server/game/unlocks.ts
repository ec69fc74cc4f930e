import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { playerProp } from "#scripts/entity/player_props";
import {
  areConditionsMet,
  FIRST_GATED_SERVER,
  isConditionMet,
  isServerOldEnough,
  type UnlockCase,
} from "#scripts/game_data/rules/unlocks";
import { AppConst } from "#scripts/protocol/app_const";
import { guildLevelOf } from "./guild/guild_levels";
import { vipLevelOf } from "./shop/vip_level";
import { gloopBook, setting, tables, unlockRules } from "./tables";

/** Made some forty times with each change, so it is no object with functions of its own. */
class Case implements UnlockCase {
  readonly now = clock.now();

  constructor(readonly record: GamePlayer) {}

  isMainQuestDone(id: number) {
    return isQuestDone(this.record, id);
  }

  vipLevel() {
    return vipLevelOf(this.record).Level;
  }

  guildLevel() {
    return guildLevelOf(this.record);
  }

  qualityOf(id: number) {
    return gloopBook.getField(id, "quality");
  }
}

export function isUnlocked(record: GamePlayer, key: string) {
  const rule = unlockRules.getOne(key);
  const on = new Case(record);
  const firstGated = setting(FIRST_GATED_SERVER);
  return rule !== undefined && isServerOldEnough(on, rule, firstGated) && areConditionsMet(on, rule);
}

/** A condition with its argument: "MainFieldState:220101015". */
export const isMet = (record: GamePlayer, condition: string) => isConditionMet(new Case(record), condition);

/** Some properties wait for the level of another one. */
export function isPropertyLocked(record: GamePlayer, property: string) {
  const rule = unlockRules.getOne(property);
  if (!rule) return false;
  const [needed, level] = rule.UnlockCondition.split(":");
  return (playerProp(record, needed)?.Level ?? 0) < Number(level);
}

/** The main quests follow one another, and only the latest is in the record. */
function isQuestDone(record: GamePlayer, id: number) {
  const quests = record.GameSimpleTaskManager.values();
  const main = quests.find((task) => tables.TaskConfigData.isTaskType(task.ID, AppConst.TaskType.Main));
  if (!main || main.ID !== id) return main !== undefined && main.ID > id;
  return main.getReward > 0 || main.count >= (tables.TaskConfigData.getField(id, "count") ?? 0);
}
