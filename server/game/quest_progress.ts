import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp } from "#scripts/entity/player_props";
import type { ItemCount } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { getNowInSeconds } from "./days";
import { parseItemPairs } from "./items";
import { questsByPool, tables } from "./tables";

export type Quest = TableRow<"TaskConfigData">;
type Task = InstanceType<typeof GameEntity.GameSimpleTask>;

/** Type of quest that is completed by logging in. */
const SIGN_IN_QUEST_TYPE = "week_sign";

/** Progress in quests that measure a state instead of counting events, by type. */
const measuresByType: Record<string, (record: GamePlayer, quest: Quest) => number> = {
  strengthen_base_attr_level: (record, quest) => getPlayerProp(record, quest.argument_1)?.Level ?? 0,
  challenge_designated_chapter_level: (record, quest) =>
    Number(record.MaxProgress > Number(quest.argument_1)),
  mine_depth: (record) => record.MineManager.Deep,
  join_guild: (record) => Number(record.GuildManager.GuildId > 0),
  own_gloops: (record) => record.GloopManager.size,
  summons_so_far: (record) => record.DrawManager.values().reduce((sum, card) => sum + card.drawCardCount, 0),
  dungeon_level: ({ DungeonMgr: { Records, MaxRecords } }, { argument_1: id }) =>
    Math.max(MaxRecords.get(id) ?? 0, (Records.get(id) ?? 1) - 1),
  gloop_levels: (record) => record.GloopManager.values().reduce((sum, { Level }) => sum + Level, 0),
};

/**
 * Returns the function that measures a quest's state. Undefined for quests that count events, including all
 * with "add".
 */
const findMeasure = (quest: Quest) => (quest.argument_2 === "add" ? undefined : measuresByType[quest.typeId]);

/**
 * Reports an event to the player's quests. `times` is how often it happened, and `target` its subject, for
 * quests that require a certain property, pool, dungeon or item. Returns whether this has completed a quest.
 */
export function advanceQuests(record: GamePlayer, event: string, times = 1, target: string | number = "") {
  let hasCompletedQuest = false;
  for (const [task, quest] of getUnclaimedQuests(record)) {
    if (quest.typeId !== event || findMeasure(quest)) continue;
    if (quest.argument_1 && quest.argument_1 !== `${target}`) continue;
    if (setCount(task, quest, task.count + times)) hasCompletedQuest = true;
  }
  return hasCompletedQuest;
}

/**
 * Updates the quests that measure a state. A completed quest stays complete, even if the player has left
 * their guild since, or if the quest now requires something else.
 */
export function updateStateQuests(record: GamePlayer) {
  for (const [task, quest] of getUnclaimedQuests(record)) {
    const measure = findMeasure(quest);
    if (measure && task.count < quest.count)
      setCount(task, quest, task.finishTime ? quest.count : measure(record, quest));
  }
}

function getUnclaimedQuests(record: GamePlayer) {
  return record.GameSimpleTaskManager.values().flatMap((task): [Task, Quest][] => {
    const quest = tables.TaskConfigData.getOne(task.ID);
    return quest && !task.getReward ? [[task, quest]] : [];
  });
}

/** Sets a quest's progress. Returns whether this has completed the quest. */
function setCount(task: Task, quest: Quest, count: number) {
  const before = task.count;
  task.count = Math.min(count, quest.count);
  const isDone = before < quest.count && task.count === quest.count;
  if (isDone) task.finishTime = getNowInSeconds();
  return isDone;
}

/** Restarts a pool's quests: all of them, or only the first one if they follow one another. */
export function restartQuestPool(record: GamePlayer, poolId: number) {
  const quests = questsByPool[poolId] ?? [];
  for (const quest of quests) record.GameSimpleTaskManager.remove(quest.ID);
  for (const quest of isSequentialPool(poolId) ? quests.slice(0, 1) : quests) addQuest(record, quest);
}

/**
 * Starts a pool's quests, for a day or a stage of an event. The one for logging in is already complete,
 * because the day's login was counted earlier.
 */
export function startEventQuestPool(record: GamePlayer, poolId: number) {
  restartQuestPool(record, poolId);
  for (const { ID, count, typeId } of questsByPool[poolId] ?? []) {
    const task = record.GameSimpleTaskManager.get(ID);
    if (task && typeId === SIGN_IN_QUEST_TYPE) Object.assign(task, { count, finishTime: getNowInSeconds() });
  }
}

/** Removes a quest, and returns its rewards if it was complete and not claimed. */
export function removeQuest(
  { GameSimpleTaskManager: tasks }: GamePlayer,
  { ID, count, rewards }: Quest,
): ItemCount[] {
  const task = tasks.get(ID);
  if (!task) return [];
  tasks.remove(ID);
  return !task.getReward && task.count >= count ? parseItemPairs(rewards) : [];
}

/** Removes a pool's quests, and returns the rewards of those that were complete and not claimed. */
export const removeQuestPool = (record: GamePlayer, poolId: number) =>
  (questsByPool[poolId] ?? []).flatMap((quest) => removeQuest(record, quest));

export const isSequentialPool = (poolId: number) =>
  tables.TaskPoolConfigData.getField(poolId, "nextType") === "next";

export function addQuest(record: GamePlayer, { ID }: Quest) {
  const task = new GameEntity.GameSimpleTask();
  task.ID = ID;
  record.GameSimpleTaskManager.add(ID, task);
}
