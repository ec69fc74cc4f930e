import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { LoginReward } from "#scripts/entity/task_records";
import { WELCOME_DAYS } from "#scripts/game_data/rules/new_player_rules";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { give, type Rewards } from "../bag";
import { getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError } from "../request_error";
import { gloopBook, loadedTables, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { isRunningFor } from "./event_times";

type DayRewards = GameObjectMap<LoginReward>;

interface Prize {
  rewardType: number;
  itemID: number;
  gloopID: number;
  count: number;
}

enum State {
  Claimable = 1,
  Claimed = 2,
}

/** Unlock key of the first login calendar. */
const FIRST_UNLOCK_KEY = "SignIcon";
/** Unlock key and `ActType` of the second login calendar, which is an event. */
const SECOND_UNLOCK_KEY = "SevenDaysLogin";

const isFull = (dayRewards: DayRewards) => dayRewards.size >= WELCOME_DAYS;

/** Opens the next present. Each day on which the player logs in opens one, so a missed day isn't lost. */
function openNextDay(dayRewards: DayRewards) {
  if (!isFull(dayRewards)) setState(dayRewards, dayRewards.size + 1, State.Claimable);
}

/**
 * Replaces the entry of a day instead of changing it, because clients are only notified of changes in the map
 * itself.
 */
function setState(dayRewards: DayRewards, day: number, state: State) {
  dayRewards.add(day, Object.assign(new LoginReward(), { LoginDays: day, State: state }));
}

/**
 * Opens the day's present. The second calendar begins at the earliest on the day after the first one is full,
 * so that no day opens two presents.
 */
export function onNewDay({ record }: Player) {
  const { LoginRewardRecord: first, LoginSignManager: second } = record;
  if (!isFull(first.Record)) {
    if (isUnlocked(record, FIRST_UNLOCK_KEY)) openNextDay(first.Record);
    return;
  }
  if (second.Record.size === 0) beginSecondCalendar(record);
  else if (isFull(second.Record) && getClaimableDays(second.Record).length === 0) second.ActId = 0;
  if (second.ActId) openNextDay(second.Record);
}

function beginSecondCalendar(record: GamePlayer) {
  const events = tables.ActivityConfigData.getCfgsByType(SECOND_UNLOCK_KEY) ?? [];
  const event = events.find((row) => isRunningFor(record, row));
  if (!event || !isUnlocked(record, SECOND_UNLOCK_KEY)) return;
  record.LoginSignManager.ActId = event.ID;
  record.LoginSignManager.Version = Number(event.Version);
}

/** Opens the first present of the first login calendar as soon as it is unlocked. */
export function settle({ record }: Player) {
  const { Record: dayRewards } = record.LoginRewardRecord;
  if (dayRewards.size === 0 && isUnlocked(record, FIRST_UNLOCK_KEY)) openNextDay(dayRewards);
}

const getClaimableDays = (dayRewards: DayRewards) =>
  dayRewards.values().filter((day) => day.State === State.Claimable);

/** Claims all presents that are available. */
function claimAll(
  record: GamePlayer,
  dayRewards: DayRewards,
  getPrize: (day: number) => Prize | undefined,
): Rewards {
  const days = getClaimableDays(dayRewards).map(({ LoginDays }) => LoginDays);
  if (days.length === 0) throw new RequestError(Code.AlreadyClaimed);
  for (const day of days) setState(dayRewards, day, State.Claimed);
  return give(
    record,
    days.flatMap((day) => toItem(getPrize(day)) ?? []),
  );
}

function toItem(prize: Prize | undefined): ItemCount | undefined {
  if (!prize) return undefined;
  const { rewardType, itemID, gloopID, count } = prize;
  return { itemId: rewardType ? (gloopBook.getField(gloopID, "noumenonId") ?? 0) : itemID, count };
}

export const handlers: Handlers = {
  LoginRewardRecordQuery({ record }) {
    const days = record.LoginRewardRecord.Record.values();
    return {
      Record: encodeSnapshot(Object.fromEntries(days.map((day) => [day.LoginDays, day.MsgWriteAll()]))),
    };
  },

  LoginRewardGet({ record }) {
    const calendar = record.LoginRewardRecord;
    claimAll(record, calendar.Record, (day) => tables.SevenDaysSignInConfigData.getOne(day));
    calendar.LastGetRewardTime = getNowInSeconds();
  },

  LoginSignRewardGet({ record }) {
    const calendar = record.LoginSignManager;
    const prizes = loadedTables.SevenDaysLoginData?.filter(({ mark }) => mark === calendar.ActId);
    const rewards = claimAll(record, calendar.Record, (day) =>
      prizes?.find(({ unlockDay }) => unlockDay === day),
    );
    calendar.LastGetRewardTime = getNowInSeconds();
    return { Rewards: rewards };
  },
};
