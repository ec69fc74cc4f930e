import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { playerProp } from "#scripts/entity/player_props";
import { AppConst } from "#scripts/protocol/app_const";
import { seconds } from "./days";
import { tables, unlockRules } from "./tables";
import { vipLevelOf } from "./vip_level";

const DAY = 86_400;

/** Conditions by the name that the tables give them. One that is not listed counts as met, as it does in the client. */
const conditions: Record<string, (record: GamePlayer, wanted: number) => boolean> = {
  MainFieldState: (record, stage) => record.MaxProgress > stage,
  MainTaskId: isQuestDone,
  MineDepth: (record, depth) => record.MineManager.Deep >= depth,
  GloopCount: (record, count) => record.GloopManager.keys().length >= count,
  CreateTime: (record, days) => seconds() - days * DAY > record.timeManger.CreateTime,
  VipLevel: (record, level) => vipLevelOf(record).Level >= level,
  OpenServerDay: (record, days) => isServerOpenFor(record, days),
};

export function isUnlocked(record: GamePlayer, key: string) {
  const rule = unlockRules.getOne(key);
  if (!rule || !isServerOpenFor(record, Number(rule.UnlockServerOpen))) return false;
  const parts = rule.UnlockCondition.split(";").map((part) => isMet(record, part));
  return rule.UnlockCondOperator === "or" ? parts.some(Boolean) : parts.every(Boolean);
}

/** A condition with its argument: "MainFieldState:220101015". */
export function isMet(record: GamePlayer, condition: string) {
  const [name, wanted] = condition.split(":");
  return conditions[name]?.(record, Number(wanted)) ?? true;
}

/** Some properties wait for the level of another one. */
export function isPropertyLocked(record: GamePlayer, property: string) {
  const rule = unlockRules.getOne(property);
  if (!rule) return false;
  const [needed, level] = rule.UnlockCondition.split(":");
  return (playerProp(record, needed)?.Level ?? 0) < Number(level);
}

const isServerOpenFor = (record: GamePlayer, days: number) =>
  clock.now() - record.UgcManager.serverOpenTime >= days * DAY * 1000;

/** The main quests follow one another, and only the latest is in the record. */
function isQuestDone(record: GamePlayer, id: number) {
  const quests = record.GameSimpleTaskManager.values();
  const main = quests.find((task) => tables.TaskConfigData.isTaskType(task.ID, AppConst.TaskType.Main));
  if (!main || main.ID !== id) return main !== undefined && main.ID > id;
  return main.getReward > 0 || main.count >= (tables.TaskConfigData.getField(id, "count") ?? 0);
}
