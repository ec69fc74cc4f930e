import type { GamePlayer } from "#scripts/entity/game_player";
import { COOKIE_FACTORY } from "#scripts/game_data/rules/cookie_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { give, pay } from "../bag";
import { enterFactory } from "../celebration/cookie_factory";
import { isPartOpen } from "../events/crossover";
import { isRunningFor } from "../events/event_times";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { noteEventGift } from "./accumulated_recharge";

/** Events whose offers are served here. */
const EVENTS = [10, 11, 14, 15, 23, 28];
/** Events with which every player begins. They don't have to be unlocked. */
const FIRST_WEEKS = [17, 18];

const offers = tables.ExchangeItemsConfigData;

export const handlers: Handlers = {
  /** Buys an offer that is free or cheap, a few times in each cycle. */
  ExchangeItem({ record }, { ExchangeId, ExchangeCount }) {
    const offer = offers.getOne(whole(ExchangeId));
    const count = whole(ExchangeCount);
    if (!offer || count === 0) throw new Refusal(Code.IllegalParameter);
    const taken = record.ExchangeMgr.get(offer.ID)?.ExchangeCount ?? 0;
    if (taken + count > offer.num) throw new Refusal(Code.AlreadyClaimed);
    const times = (items: string | readonly string[]) =>
      parseItems(items).map((item) => ({ ...item, count: item.count * count }));
    if (offer.actId) takeFromEvent(record, offer.actId);
    if (offer.subActId && !isPartOpen(record, offer.subActId)) throw new Refusal(Code.JustEnded);
    pay(record, times(offer.consume));
    record.ExchangeMgr.open(offer.ID, { ID: offer.ID }).ExchangeCount += count;
    return { ExchangeId: offer.ID, Items: give(record, times(offer.content)) };
  },
};

/** Throws if the offer's event isn't running. Some events also note that the player has taken it. */
function takeFromEvent(record: GamePlayer, act: number) {
  if (act === COOKIE_FACTORY) return void enterFactory(record);
  const isFirst = FIRST_WEEKS.includes(act);
  if (!isFirst && !EVENTS.includes(act)) throw new Refusal(Code.IllegalParameter);
  const row = tables.ActivityConfigData.getOne(act);
  if (!row || !(isFirst || isUnlocked(record, row.ActType))) throw new Refusal(Code.Locked);
  if (!isRunningFor(record, row)) throw new Refusal(Code.JustEnded);
  noteEventGift(record, act);
}

export const newDay = ({ record }: Player) => renew(record, "perday");
export const newWeek = ({ record }: Player) => renew(record, "perweek");

function renew(record: GamePlayer, cycle: string) {
  for (const taken of record.ExchangeMgr.values()) {
    if (offers.getField(taken.ID, "typeId") === cycle) taken.ExchangeCount = 0;
  }
}
