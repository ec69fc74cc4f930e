import { TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { AppConst } from "#scripts/protocol/app_const";
import { addUp, give, type Rewards } from "./bag";
import { dayStart, seconds } from "./days";
import type { Handlers } from "./handler";
import { pairs } from "./items";
import { renewPool } from "./leftovers";
import type { Player } from "./player";
import { happened, offer, openPool, opensOneByOne, type Quest } from "./quest_book";
import { Code, idList, Refusal, text, whole } from "./refusal";
import { mayClaim } from "./shop/battle_pass";
import { scoreQuest } from "./shop/week_battle_pass";
import { questsByPool, tables } from "./tables";
import { isUnlocked } from "./unlocks";

const DAY_QUESTS = 1;
const WEEK_QUESTS = 82;

/** Events that a client may report. The server sees all others itself. */
const REPORTED = ["share_game", "summon_week", "role_draw"];

export function newDay({ record }: Player) {
  openPool(record, DAY_QUESTS);
  // A player who has completed all main quests goes on as soon as there are more.
  const last = record.GameSimpleTaskManager.values().find((task) => task.getReward && isMain(task.ID));
  const quest = last && tables.TaskConfigData.getOne(last.ID);
  if (quest) goOn(record, quest);
}

export const newWeek = (player: Player) => renewPool(player, WEEK_QUESTS);

const isMain = (id: number) => tables.TaskConfigData.isTaskType(id, AppConst.TaskType.Main);

/** Returns the next quest that isn't locked. A pool may name the quest from which it repeats. */
function nextOf(record: GamePlayer, { ID: done, poolId }: Quest) {
  if (!opensOneByOne(poolId)) return undefined;
  const again = Number(tables.TaskPoolConfigData.getField(poolId, "argument_1"));
  const ahead = questsByPool[poolId].filter(({ ID }) => ID > done);
  const repeated = again ? questsByPool[poolId].filter(({ ID }) => ID >= again) : [];
  return [...ahead, ...repeated].find(({ unlockSystemType: key }) => !key || isUnlocked(record, key));
}

/** Opens the quest that follows this one. */
function goOn(record: GamePlayer, quest: Quest) {
  const next = nextOf(record, quest);
  if (!next) return;
  // The hall shows the first main quest in the record, claimed or not.
  if (isMain(quest.ID)) record.GameSimpleTaskManager.remove(quest.ID);
  offer(record, next);
}

function isClaimable(record: GamePlayer, id: number) {
  const task = record.GameSimpleTaskManager.get(id);
  const quest = tables.TaskConfigData.getOne(id);
  if (!task || !quest || task.getReward) return false;
  return task.count >= quest.count && mayClaim(record, quest);
}

function whyNot({ count, getReward }: GameSimpleTask, { poolId }: Quest) {
  if (getReward) return Code.AlreadyClaimed;
  // The day has changed just before the tap.
  const isNew = count === 0 && seconds() < dayStart() + TIME_ONE_MIN_SEC;
  return isNew && [DAY_QUESTS, WEEK_QUESTS].includes(poolId) ? Code.NotServed : Code.QuestNotDone;
}

export function claimQuest(record: GamePlayer, id: number): Rewards {
  const task = record.GameSimpleTaskManager.get(id);
  const quest = tables.TaskConfigData.getOne(id);
  if (!quest) throw new Refusal(Code.NoSuchQuest);
  // The next quest has taken its place.
  if (!task) throw new Refusal(Code.NotServed);
  if (!isClaimable(record, id)) throw new Refusal(whyNot(task, quest));
  task.getReward = 1;
  scoreQuest(record, quest);
  goOn(record, quest);
  return give(record, pairs(quest.rewards));
}

function report(record: GamePlayer, claim: unknown) {
  const event = text(claim);
  if (!REPORTED.includes(event)) throw new Refusal(Code.IllegalParameter);
  happened(record, event);
}

export const handlers: Handlers = {
  TaskGetReward: ({ record }, { TaskId }) => ({ Rewards: claimQuest(record, whole(TaskId)) }),

  /** Leaves out quests that aren't complete. */
  TasksGetReward({ record }, { TaskIds }) {
    const ids = [...new Set(idList(TaskIds))];
    const done = ids.filter((id) => isClaimable(record, id));
    // If none can be claimed, respond with the error of the first one.
    const claimed = done.length > 0 ? done : ids.slice(0, 1);
    return { Rewards: addUp(claimed.map((id) => claimQuest(record, id))) };
  },

  TaskTest({ record }, { typeId }) {
    report(record, typeId);
  },

  Up_Task({ record }, { typeId }) {
    report(record, typeId);
  },
};
