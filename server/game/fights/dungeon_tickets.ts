import { countItem, getOrCreateStack } from "../bag";
import type { Player } from "../player";
import { getPropValue } from "../properties";
import { dungeons } from "../tables";

const rows = Object.values(dungeons.getAll());

/** Ads that bring a ticket each. */
export const TICKET_ADS = rows
  .filter(({ ADSId }) => ADSId > 0)
  .map(({ ADSId, Ticket }) => ({ placement: ADSId, itemId: Ticket }));

/**
 * Adds the tickets of the day. Older tickets are kept up to a limit, which VIP levels raise; tickets from
 * other sources may exceed it.
 */
export function onNewDay({ record }: Player) {
  for (const { Ticket, DailyTimes, VipPrivilege, MaxItem } of rows) {
    const extra = getPropValue(record, VipPrivilege);
    const ticketCount = countItem(record, Ticket);
    const maxCount = MaxItem + extra;
    if (ticketCount < maxCount)
      getOrCreateStack(record, Ticket).Count = Math.min(maxCount, ticketCount + DailyTimes + extra);
  }
}

/** Gives players their first tickets for a dungeon, so that they needn't wait for the next day. */
export function settle({ record }: Player) {
  for (const { Ticket, DailyTimes } of rows)
    if (!record.BagManager.get(Ticket)) getOrCreateStack(record, Ticket).Count = DailyTimes;
}
