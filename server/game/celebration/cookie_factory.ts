import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { COOKIE_FACTORY_ROW, COOKIE_SOURCES, type CookieSource } from "#scripts/game_data/rules/cookie_rules";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { addToDailyCounter, getDailyCounter } from "../daily_counters";
import { isRunningFor } from "../events/event_times";
import type { Player } from "../player";
import { rollInteger } from "../random";
import { Code, RequestError } from "../request_error";
import { tables } from "../tables";
import { updateEventRun } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";

/** ID of the shop in which cookies are exchanged. */
const EXCHANGE_SHOP_ID = 3;
const COOKIE_ID = 11021011;
const SECONDS_PER_COOKIE = 180;
/**
 * One in this many blocks of the mine hides cookies. Each find opens a window, so finds are rare, but bring
 * many cookies.
 */
const FIND_ODDS = 12;
/** Minimum and maximum number of cookies behind a block. */
const COOKIES_PER_FIND = [15, 30] as const;

declare module "../player" {
  interface ServerState {
    /** Start of the run for which the shop was restocked, in seconds. */
    cookieRun?: number;
  }
}

const getEventRow = () => tables.ActivityConfigData.getOne(COOKIE_FACTORY_ROW);

const isOpen = (record: GamePlayer) =>
  isUnlocked(record, "CookieFactory") && isRunningFor(record, getEventRow());

/** Throws while the factory is closed. */
export function requireOpenFactory(record: GamePlayer) {
  if (!isOpen(record)) throw new RequestError(Code.EventOver);
  return true;
}

/** Restocks the shop with every run. The players keep their cookies. */
export function settle(player: Player) {
  const row = getEventRow();
  if (!row) return;
  updateEventRun(player, row, {
    edition: player.serverState.cookieRun ?? 0,
    collect: () => [],
    begin(run) {
      player.serverState.cookieRun = run;
      // Let the shop restock itself at the next request. It then refuses a purchase if the price has risen
      // since the player saw it.
      const exchangeShop = player.record.ShopMgr.get(EXCHANGE_SHOP_ID);
      if (exchangeShop) exchangeShop.NextRefreshTime = clock.now();
    },
  });
}

/**
 * Returns the number of cookies that the player gets from a source, and counts them toward its daily limit.
 * Returns 0 while the factory is closed.
 */
function reserveCookies(record: GamePlayer, source: CookieSource, cookieCount: number) {
  const { maxPerDay, counterId } = COOKIE_SOURCES[source];
  const count = isOpen(record)
    ? Math.max(0, Math.min(cookieCount, maxPerDay - getDailyCounter(record, counterId)))
    : 0;
  if (count > 0) addToDailyCounter(record, counterId, count);
  return count;
}

/**
 * Returns the cookies for a number of seconds of AFK Rewards, which come in addition to the coins. Counts
 * them toward the daily limit, so call it only once for the same time.
 */
export const reserveIdleCookies = (record: GamePlayer, seconds: number): ItemCount => ({
  itemId: COOKIE_ID,
  count: reserveCookies(record, "idle", Math.floor(seconds / SECONDS_PER_COOKIE)),
});

/** Gives the player the cookies behind broken blocks of the mine, and returns them by block. */
export function giveDugCookies(record: GamePlayer, blocks: readonly number[]) {
  const cookiesByBlock: Record<number, [itemId: number, count: number][]> = {};
  for (const block of blocks) {
    const count =
      rollInteger(1, FIND_ODDS) === 1 ? reserveCookies(record, "mine", rollInteger(...COOKIES_PER_FIND)) : 0;
    if (count === 0) continue;
    give(record, [{ itemId: COOKIE_ID, count }]);
    cookiesByBlock[block] = [[COOKIE_ID, count]];
  }
  return cookiesByBlock;
}
