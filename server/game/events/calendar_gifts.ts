import { clock } from "#engine/clock";
import { TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { addToMark, markOf } from "../day_marks";
import { timeOf } from "../days";
import type { Handlers } from "../handler";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

/** Gifts of the calendar stand among the counters of the day from here on. */
const FIRST_GIFT = 700;

export const handlers: Handlers = {
  /** Each running event of the calendar gives a little every day. */
  ActPreviewGetReward({ record }, { ActPreviewId }) {
    const row = tables.ActivityPreviewConfigData.getOne(whole(ActPreviewId));
    if (!row?.DailyReward) throw new Refusal(Code.IllegalParameter);
    const passed = clock.now() - timeOf(row.BeginTime);
    const isOpen = passed >= 0 && passed <= row.RunTime * TIME_ONE_MIN_MSEC;
    if (!isOpen || (row.TargetType && !isUnlocked(record, row.TargetType))) throw new Refusal(Code.Locked);
    const mark = FIRST_GIFT + row.ID;
    if (markOf(record, mark)) throw new Refusal(Code.AlreadyClaimed);
    addToMark(record, mark);
    return { Rewards: give(record, parseItems(row.DailyReward)) };
  },
};
