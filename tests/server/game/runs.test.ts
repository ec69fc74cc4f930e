import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_MIN_MSEC,
} from "#scripts/client_core/time/time_const";
import { give } from "#server/game/bag";
import { getNowInSeconds } from "#server/game/days";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { loadedTables } from "#server/game/tables";
import { setMainProgress } from "../../gear/game_with_gear";
import { COOKIE_ID, SHOVEL_ID, SKY_TICKET_ID } from "../../support/items";
import { createNewPlayer, sendRequest } from "./new_player";

/** A time zone with daylight saving time. */
const TIME_ZONE = "Europe/Berlin";
const originalTimeZone = process.env.TZ;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;

beforeEach(() => {
  process.env.TZ = TIME_ZONE;
});
afterEach(() => {
  clock.restore();
  process.env.TZ = originalTimeZone;
});

/** Creates a player who has unlocked the features that these tests need, and who logs in at a local time. */
function logInAt(date: string) {
  clock = installFakeClock(Date.parse(date));
  player = createNewPlayer();
  setMainProgress(player.record, 220301011, 51010045);
  // The server's first days are over.
  player.record.UgcManager.serverOpenTime = Date.parse(date) - 30 * TIME_ONE_DAY_MSEC;
  sendRequest(player, "VipFlag");
}

const getSkyCity = () => player.record.CujuActManager;
const getRecharge = () => player.record.ActivityManager.AccumulateRechargeMgr;
/** Returns the mails with the world boss's weekly rewards. */
const getPrizeMails = () => player.record.MailMgr.Mails.values().filter(({ ConfId }) => ConfId === 4);

it.each(["2027-03-27T12:00:00", "2027-10-30T12:00:00"])(
  "events continue, and days don't change early, when the clocks change after %s",
  (date) => {
    logInAt(date);
    give(player.record, [{ itemId: 11021008, count: 5 }]);
    expect(sendRequest(player, "WorldBossFightResult").Code).toBe(Code.Ok);
    getSkyCity().ConsumeItemCnt = 12;
    player.record.ActivityManager.BaoKuActManager.ConsumeItemCnt = 20;
    getRecharge().PeriodPay = 50;
    const days = new Set<number>();
    // Let time pass until midnight on Sunday, because events may end in Monday's first hours.
    for (let hour = 0; hour < 36; hour++) {
      sendRequest(player, "VipFlag");
      days.add(player.record.timeManger.dailyTaskResetTime);
      clock.advance(TIME_ONE_HOUR_MSEC);
    }
    expect(days.size).toBe(2);
    expect(getSkyCity().ConsumeItemCnt).toBe(12);
    expect(player.record.ActivityManager.BaoKuActManager.ConsumeItemCnt).toBe(20);
    expect(getRecharge().PeriodPay).toBe(50);
    expect(getPrizeMails()).toEqual([]);
  },
);

it("events continue, and no day is shortened, when the server moves to another time zone", () => {
  logInAt("2027-01-15T12:00:00");
  getSkyCity().ConsumeItemCnt = 12;
  const { timeManger } = player.record;
  const reset = timeManger.dailyTaskResetTime;
  clock.advance(reset - Date.parse("2027-01-15T12:00:00"));
  process.env.TZ = "Europe/Lisbon";
  const resets = [0, 1, 24].map((hours) => {
    clock.advance(hours * TIME_ONE_HOUR_MSEC);
    sendRequest(player, "VipFlag");
    return (timeManger.dailyTaskResetTime - reset) / TIME_ONE_HOUR_MSEC;
  });
  expect(resets).toEqual([0, 25, 49]);
  expect(getSkyCity().ConsumeItemCnt).toBe(12);
});

it("a week starts once, even if the server moves to a time zone further west", () => {
  logInAt("2027-01-18T04:01:00");
  const { WeekBattlePassMgr } = player.record;
  WeekBattlePassMgr.IsPaid = 1;
  process.env.TZ = "America/Los_Angeles";
  const paid = Array.from({ length: 9 }, () => {
    sendRequest(player, "VipFlag");
    clock.advance(TIME_ONE_DAY_MSEC);
    return WeekBattlePassMgr.IsPaid;
  });
  expect(paid).toEqual([1, 1, 1, 1, 1, 1, 1, 1, 0]);
});

it("a day starts once, even if the clock is set back across the daily reset", () => {
  logInAt("2027-01-18T03:59:00");
  const { timeManger, WeekBattlePassMgr } = player.record;
  clock.advance(2 * TIME_ONE_MIN_MSEC);
  sendRequest(player, "VipFlag");
  const reset = timeManger.dailyTaskResetTime;
  const week = timeManger.dailyWeekTaskResetTime;
  WeekBattlePassMgr.IsPaid = 1;
  for (const minutes of [-5, 5]) {
    clock.shiftWallClock(minutes * TIME_ONE_MIN_MSEC);
    sendRequest(player, "VipFlag");
    expect(timeManger.dailyTaskResetTime).toEqual(reset);
    expect(timeManger.dailyWeekTaskResetTime).toEqual(week);
  }
  expect(WeekBattlePassMgr.IsPaid).toBe(1);
});

it("each run of an event sells its packs again", () => {
  logInAt("2027-01-15T12:00:00");
  const packs = ["CK_6", "HW_6", "DW_6", "LC_1", "BG_6", "BK_6", "PT_6", "UA_1_1_6", "TH_6"];
  const products = loadedTables.ProductsConfigData ?? [];
  const boughtPacks = packs.map((pack) => {
    const { ID = 0, productId = "" } = products.find((row) => row.productId === `H5_P20551_${pack}`) ?? {};
    const item = player.record.ProductMgr.getOrCreate(ID, { ProductId: productId });
    return Object.assign(item, { BuyCount: 1, BuyTime: getNowInSeconds() });
  });
  const getSoldPacks = () => packs.filter((_, index) => boughtPacks[index].BuyCount > 0);
  sendRequest(player, "VipFlag");
  expect(getSoldPacks()).toEqual(packs);
  clock.advance(29 * TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(getSoldPacks()).toEqual([]);
});

const COOKIE_SHOP_ID = 3;
const FRAGMENTS_GOODS_ID = 135;
/** State of a sand block that was dug up. */
const DUG_STATE = 2;

it.each([
  ["CujuOpenGrid", { index: 1 }, () => getSkyCity().ConsumeItemCnt],
  [
    "OpreationTreasureHunt",
    { BlockId: 0 },
    () =>
      player.record.ActivityManager.TreasureHuntMgr.BlockRecords.values().filter(
        (state) => state === DUG_STATE,
      ).length,
  ],
  [
    "ShopExchange",
    { ShopId: COOKIE_SHOP_ID, GoodsId: FRAGMENTS_GOODS_ID, ExcahngeCount: 1 },
    () => player.record.ShopMgr.get(COOKIE_SHOP_ID)?.CircleStats.get(FRAGMENTS_GOODS_ID)?.CircleBuyCount,
  ],
] as const)("counts the first %s of a run for that run", (request, fields, getCount) => {
  logInAt("2026-12-27T12:00:00");
  give(
    player.record,
    [SKY_TICKET_ID, SHOVEL_ID, COOKIE_ID].map((itemId) => ({ itemId, count: 100_000 })),
  );
  sendRequest(player, "VipFlag");
  clock.advance(Date.parse("2026-12-28T04:00:03") - Date.parse("2026-12-27T12:00:00"));
  expect(sendRequest(player, request, fields).Code).toBe(Code.Ok);
  expect(getCount()).toBe(1);
});
