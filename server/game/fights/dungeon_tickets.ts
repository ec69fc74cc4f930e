import { countOf, stackOf } from "../bag";
import type { Player } from "../player";
import { propValue } from "../properties";
import { dungeons } from "../tables";

const rows = Object.values(dungeons.getAll());

/** Each of these ads brings a ticket. */
export const TICKET_ADS = rows
  .filter(({ ADSId }) => ADSId > 0)
  .map(({ ADSId, Ticket }) => ({ placement: ADSId, itemId: Ticket }));

/** Those of earlier days are kept, up to a limit that VIP levels raise. What came by other ways stays beyond it. */
export function newDay({ record }: Player) {
  for (const { Ticket, DailyTimes, VipPrivilege, MaxItem } of rows) {
    const extra = propValue(record, VipPrivilege);
    const held = countOf(record, Ticket);
    const most = MaxItem + extra;
    if (held < most) stackOf(record, Ticket).Count = Math.min(most, held + DailyTimes + extra);
  }
}

/** Players from before a dungeon was there need not wait for the next day. */
export function settle({ record }: Player) {
  for (const { Ticket, DailyTimes } of rows)
    if (!record.BagManager.get(Ticket)) stackOf(record, Ticket).Count = DailyTimes;
}
