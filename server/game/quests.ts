import { TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { AppConst } from "#scripts/protocol/app_const";
import { give, type Rewards, sumRewards } from "./bag";
import { getDayStart, getNowInSeconds } from "./days";
import type { Handlers } from "./handler";
import { parseItemPairs } from "./items";
import type { Player } from "./player";
import { addQuest, advanceQuests, isSequentialPool, type Quest, restartQuestPool } from "./quest_progress";
import { Code, RequestError, requireIdList, requireInteger, requireText } from "./request_error";
import { canClaimQuest } from "./shop/battle_pass";
import { scoreQuest } from "./shop/week_battle_pass";
import { questsByPool, tables } from "./tables";
import { renewQuestPool } from "./unclaimed_rewards";
import { isUnlocked } from "./unlocks";

const DAILY_QUEST_POOL_ID = 1;
const WEEKLY_QUEST_POOL_ID = 82;

/** Events that a client may report. The server detects all others itself. */
const REPORTABLE_EVENTS = ["share_game", "summon_week", "role_draw"];

export function onNewDay({ record }: Player) {
  restartQuestPool(record, DAILY_QUEST_POOL_ID);
  // If no main quest could follow the last one that the player claimed, check whether one can now.
  const last = record.GameSimpleTaskManager.values().find((task) => task.getReward && isMain(task.ID));
  const quest = last && tables.TaskConfigData.getOne(last.ID);
  if (quest) openNextQuest(record, quest);
}

export const onNewWeek = (player: Player) => renewQuestPool(player, WEEKLY_QUEST_POOL_ID);

const isMain = (id: number) => tables.TaskConfigData.isTaskType(id, AppConst.TaskType.Main);

/**
 * Returns the pool's next quest that isn't locked. After the last one, this may be an earlier quest from
 * which the pool repeats. Undefined if there is none, or if the pool's quests don't follow one another.
 */
function findNextQuest(record: GamePlayer, { ID: completedId, poolId }: Quest) {
  if (!isSequentialPool(poolId)) return undefined;
  const repeatFrom = Number(tables.TaskPoolConfigData.getField(poolId, "argument_1"));
  const laterQuests = questsByPool[poolId].filter(({ ID }) => ID > completedId);
  const repeatedQuests = repeatFrom ? questsByPool[poolId].filter(({ ID }) => ID >= repeatFrom) : [];
  return [...laterQuests, ...repeatedQuests].find(
    ({ unlockSystemType: key }) => !key || isUnlocked(record, key),
  );
}

function openNextQuest(record: GamePlayer, quest: Quest) {
  const next = findNextQuest(record, quest);
  if (!next) return;
  // Remove a completed main quest, because the hall shows the first main quest in the record, claimed or not.
  if (isMain(quest.ID)) record.GameSimpleTaskManager.remove(quest.ID);
  addQuest(record, next);
}

function isClaimable(record: GamePlayer, id: number) {
  const task = record.GameSimpleTaskManager.get(id);
  const quest = tables.TaskConfigData.getOne(id);
  if (!task || !quest || task.getReward) return false;
  return task.count >= quest.count && canClaimQuest(record, quest);
}

function getRefusalCode({ count, getReward }: GameSimpleTask, { poolId }: Quest) {
  if (getReward) return Code.AlreadyClaimed;
  // If the day has changed just before the tap, show no error.
  const isNew = count === 0 && getNowInSeconds() < getDayStart() + TIME_ONE_MIN_SEC;
  return isNew && [DAILY_QUEST_POOL_ID, WEEKLY_QUEST_POOL_ID].includes(poolId)
    ? Code.NotServed
    : Code.QuestNotDone;
}

export function claimQuest(record: GamePlayer, id: number): Rewards {
  const task = record.GameSimpleTaskManager.get(id);
  const quest = tables.TaskConfigData.getOne(id);
  if (!quest) throw new RequestError(Code.NoSuchQuest);
  // Show no error, because the next quest may have replaced this one just before the request.
  if (!task) throw new RequestError(Code.NotServed);
  if (!isClaimable(record, id)) throw new RequestError(getRefusalCode(task, quest));
  task.getReward = 1;
  scoreQuest(record, quest);
  openNextQuest(record, quest);
  return give(record, parseItemPairs(quest.rewards));
}

function reportEvent(record: GamePlayer, value: unknown) {
  const event = requireText(value);
  if (!REPORTABLE_EVENTS.includes(event)) throw new RequestError(Code.IllegalParameter);
  advanceQuests(record, event);
}

export const handlers: Handlers = {
  TaskGetReward: ({ record }, { TaskId }) => ({ Rewards: claimQuest(record, requireInteger(TaskId)) }),

  /** Claims several quests. Skips those that aren't complete. */
  TasksGetReward({ record }, { TaskIds }) {
    const ids = [...new Set(requireIdList(TaskIds))];
    const claimable = ids.filter((id) => isClaimable(record, id));
    // If none can be claimed, respond with the error of the first one.
    const claimed = claimable.length > 0 ? claimable : ids.slice(0, 1);
    return { Rewards: sumRewards(claimed.map((id) => claimQuest(record, id))) };
  },

  TaskTest({ record }, { typeId }) {
    reportEvent(record, typeId);
  },

  Up_Task({ record }, { typeId }) {
    reportEvent(record, typeId);
  },
};
