import { createEntries, getNextOccurrence } from "#scripts/game_data/rules/calendars";
import { GIFT_COUNTER_OFFSET } from "#scripts/game_data/rules/claims";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { addToDailyCounter, getDailyCounter } from "../daily_counters";
import { getNowInSeconds, parseDateSeconds } from "../days";
import type { Handlers } from "../handler";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

const rows = Object.values(tables.ActivityPreviewConfigData.getAll());

export const handlers: Handlers = {
  /** Claims the small daily gift of a running event in the calendar. */
  ActPreviewGetReward({ record }, { ActPreviewId }) {
    const calendar = createEntries(rows, parseDateSeconds);
    const entry = calendar.find(({ row }) => row.ID === requireInteger(ActPreviewId));
    if (!entry?.row.DailyReward) throw new RequestError(Code.IllegalParameter);
    const { row, start } = getNextOccurrence(entry, calendar, getNowInSeconds());
    if (getNowInSeconds() < start) throw new RequestError(Code.JustEnded);
    if (row.TargetType && !isUnlocked(record, row.TargetType)) throw new RequestError(Code.Locked);
    const counterId = GIFT_COUNTER_OFFSET + row.ID;
    if (getDailyCounter(record, counterId)) throw new RequestError(Code.AlreadyClaimed);
    addToDailyCounter(record, counterId);
    return { Rewards: give(record, parseItems(row.DailyReward)) };
  },
};
