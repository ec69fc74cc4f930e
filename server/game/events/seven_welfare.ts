import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { SevenTaskManager } from "#scripts/entity/task_records";
import { WELCOME_DAYS } from "#scripts/game_data/rules/new_player_rules";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { getMidnightBefore, getNowInSeconds, getStartTime } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { removeQuestPool, startEventQuestPool, updateStateQuests } from "../quest_progress";
import { Code, RequestError, requireInteger } from "../request_error";
import { questsByPool, tables } from "../tables";
import { mailUnclaimedRewards } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";

/** `ActType` of the event. */
const EVENT_TYPE = "sevenregister";
const UNLOCK_KEY = "SevenTask";
/** Type of the event's quest pools. */
const QUEST_POOL_TYPE = "seven_task";

/** IDs of the event's runs, in order. Each run is a week with its own quests. */
const editions = (tables.ActivityConfigData.getCfgsByType(EVENT_TYPE) ?? [])
  .map(({ ID }) => ID)
  .sort((a, b) => a - b);

/** IDs of the quest pools, one for each day, by run. */
const poolsByEdition = Object.fromEntries(
  editions.map((edition) => [
    edition,
    Object.values(tables.TaskPoolConfigData.getAll())
      .filter(({ typeId, argument_6 }) => typeId === QUEST_POOL_TYPE && argument_6 === edition)
      .sort((a, b) => a.ID - b.ID)
      .map(({ ID }) => ID),
  ]),
);

const getQuests = (edition: number) => poolsByEdition[edition].flatMap((pool) => questsByPool[pool] ?? []);

/** Returns a run's data in the record. The first run has a field of its own. */
const getWeek = (record: GamePlayer, edition: number) =>
  edition === editions[0] ? record.SevenTaskMgr : record.ActivityManager.SevenTaskMgrActs.get(edition);

const hasBegun = (record: GamePlayer, edition: number) => Boolean(getWeek(record, edition)?.EndTime);

/**
 * Updates the event. The first run starts once it is unlocked, each further one when the last is over, or
 * when the player returns after that.
 */
export function settle(player: Player) {
  const { record } = player;
  const latestEdition = editions.findLast((edition) => hasBegun(record, edition));
  if (latestEdition === undefined && !isUnlocked(record, UNLOCK_KEY)) return;
  const isOn =
    latestEdition !== undefined && (getWeek(record, latestEdition)?.EndTime ?? 0) > getNowInSeconds();
  if (latestEdition !== undefined && !isOn) mailUnclaimedRewards(player, endEdition(record, latestEdition));
  const edition = isOn
    ? latestEdition
    : editions[latestEdition === undefined ? 0 : editions.indexOf(latestEdition) + 1];
  if (edition === undefined) return;
  if (!isOn) beginEdition(record, edition);
  openDays(record, edition);
  countPoints(record, edition);
}

function beginEdition(record: GamePlayer, edition: number) {
  if (!getWeek(record, edition)) record.ActivityManager.SevenTaskMgrActs.getOrCreate(edition);
  const today = getMidnightBefore(getNowInSeconds());
  Object.assign(getWeek(record, edition) as SevenTaskManager, {
    // Never before midnight, because the client counts the event's days from this time.
    SevenTaskUnLockTime: 1000 * Math.max(today, getStartTime()),
    EndTime: today + WELCOME_DAYS * TIME_ONE_DAY_SEC,
    Version: tables.ActivityConfigData.getField(edition, "Version"),
  });
}

/** Opens the quests of all days so far, because missed ones can still be done later. */
function openDays(record: GamePlayer, edition: number) {
  const end = getWeek(record, edition)?.EndTime ?? 0;
  const passedDays = WELCOME_DAYS - Math.ceil((end - getNowInSeconds()) / TIME_ONE_DAY_SEC);
  for (const pool of poolsByEdition[edition].slice(0, passedDays + 1)) {
    const quests = questsByPool[pool] ?? [];
    if (quests.length === 0 || record.GameSimpleTaskManager.get(quests[0].ID)) continue;
    startEventQuestPool(record, pool);
  }
}

/** Counts one point per quest as soon as it is done, claimed or not. */
function countPoints(record: GamePlayer, edition: number) {
  const week = getWeek(record, edition);
  if (!week) return;
  updateStateQuests(record);
  const isDone = ({ ID, count }: { ID: number; count: number }) =>
    (record.GameSimpleTaskManager.get(ID)?.count ?? 0) >= count;
  week.Count = getQuests(edition).filter(isDone).length;
}

/** Ends a run, and returns the rewards that the player has reached but not claimed. */
function endEdition(record: GamePlayer, edition: number): ItemCount[] {
  const week = getWeek(record, edition) as SevenTaskManager;
  const boxes = (tables.SevenTaskConfigData.getCfgsById(edition) ?? []).filter(
    ({ ID, taskCount }) => taskCount <= week.Count && !week.Status.get(ID),
  );
  for (const { ID } of boxes) week.Status.add(ID, 1);
  const rewards = poolsByEdition[edition].flatMap((pool) => removeQuestPool(record, pool));
  return [...rewards, ...boxes.map(({ itemId, count }) => ({ itemId, count }))];
}

export const handlers: Handlers = {
  Get_Seven_Task_Reward({ record }, { ID }) {
    const box = tables.SevenTaskConfigData.getOne(requireInteger(ID));
    const week = box && getWeek(record, box.actId);
    if (!box || !week) throw new RequestError(Code.IllegalParameter);
    if (week.EndTime <= getNowInSeconds()) throw new RequestError(Code.JustEnded);
    if (week.Status.get(box.ID)) throw new RequestError(Code.AlreadyClaimed);
    if (week.Count < box.taskCount) throw new RequestError(Code.BoxNotOpened);
    week.Status.add(box.ID, 1);
    return { Rewards: give(record, [{ itemId: box.itemId, count: box.count }]) };
  },
};
