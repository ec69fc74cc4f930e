import type { GamePlayer } from "#scripts/entity/game_player";
import { COOKIE_FACTORY_ROW } from "#scripts/game_data/rules/cookie_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { give, pay } from "../bag";
import { requireOpenFactory } from "../celebration/cookie_factory";
import { isPartOpen } from "../events/crossover";
import { isRunningFor } from "../events/event_times";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { recordEventGift } from "./accumulated_recharge";

/** Events with offers for players who have unlocked the event. */
const OFFER_EVENTS = [10, 11, 14, 15, 23, 28];
/** Events that each new player has in their first week. They don't have to be unlocked. */
const FIRST_WEEK_EVENTS = [17, 18];

const offers = tables.ExchangeItemsConfigData;

export const handlers: Handlers = {
  /**
   * Takes an offer, which is free or costs some gems. Its row limits how often: per day, per week or in
   * total.
   */
  ExchangeItem({ record }, { ExchangeId, ExchangeCount }) {
    const offer = offers.getOne(requireInteger(ExchangeId));
    const count = requireInteger(ExchangeCount);
    if (!offer || count === 0) throw new RequestError(Code.IllegalParameter);
    const claimedCount = record.ExchangeMgr.get(offer.ID)?.ExchangeCount ?? 0;
    if (claimedCount + count > offer.num) throw new RequestError(Code.AlreadyClaimed);
    const multiply = (items: string | readonly string[]) =>
      parseItems(items).map((item) => ({ ...item, count: item.count * count }));
    if (offer.actId) takeFromEvent(record, offer.actId);
    if (offer.subActId && !isPartOpen(record, offer.subActId)) throw new RequestError(Code.JustEnded);
    pay(record, multiply(offer.consume));
    record.ExchangeMgr.getOrCreate(offer.ID, { ID: offer.ID }).ExchangeCount += count;
    return { ExchangeId: offer.ID, Items: give(record, multiply(offer.content)) };
  },
};

/**
 * Throws if the offer's event isn't running. For some events, also stores that the player has taken the
 * offer.
 */
function takeFromEvent(record: GamePlayer, act: number) {
  if (act === COOKIE_FACTORY_ROW) return void requireOpenFactory(record);
  const isFirst = FIRST_WEEK_EVENTS.includes(act);
  if (!isFirst && !OFFER_EVENTS.includes(act)) throw new RequestError(Code.IllegalParameter);
  const row = tables.ActivityConfigData.getOne(act);
  if (!row || !(isFirst || isUnlocked(record, row.ActType))) throw new RequestError(Code.Locked);
  if (!isRunningFor(record, row)) throw new RequestError(Code.JustEnded);
  recordEventGift(record, act);
}

export const onNewDay = ({ record }: Player) => renewOffers(record, "perday");
export const onNewWeek = ({ record }: Player) => renewOffers(record, "perweek");

function renewOffers(record: GamePlayer, cycle: string) {
  for (const exchange of record.ExchangeMgr.values()) {
    if (offers.getField(exchange.ID, "typeId") === cycle) exchange.ExchangeCount = 0;
  }
}
