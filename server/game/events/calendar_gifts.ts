import { entriesOf, turnOf } from "#scripts/game_data/rules/calendars";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { addToMark, markOf } from "../day_marks";
import { seconds, secondsAt } from "../days";
import type { Handlers } from "../handler";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

/** The daily counter of a gift has this number plus the gift's ID. */
const FIRST_GIFT = 700;

const rows = Object.values(tables.ActivityPreviewConfigData.getAll());

export const handlers: Handlers = {
  /** Each running event of the calendar has a small gift every day. */
  ActPreviewGetReward({ record }, { ActPreviewId }) {
    const calendar = entriesOf(rows, secondsAt);
    const entry = calendar.find(({ row }) => row.ID === whole(ActPreviewId));
    if (!entry?.row.DailyReward) throw new Refusal(Code.IllegalParameter);
    const { row, start } = turnOf(entry, calendar, seconds());
    if (seconds() < start) throw new Refusal(Code.JustEnded);
    if (row.TargetType && !isUnlocked(record, row.TargetType)) throw new Refusal(Code.Locked);
    const mark = FIRST_GIFT + row.ID;
    if (markOf(record, mark)) throw new Refusal(Code.AlreadyClaimed);
    addToMark(record, mark);
    return { Rewards: give(record, parseItems(row.DailyReward)) };
  },
};
