import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { getOrCreateStack } from "#server/game/bag";
import { GEM } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settleIfDue } from "#server/game/settle";
import { money } from "#server/game/shop/prices";
import { purchaseEffects } from "#server/game/shop/purchase_effects";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const NEWCOMER = 14;
const ALL = 15;
const FIRST = 1;
const SECOND = 2;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock(Date.parse("2027-01-10T12:00:00"));
  player = createNewPlayer();
  player.record.MaxProgress = 220103011;
});
afterEach(() => {
  clock.restore();
  money.useUSDollar = true;
});

const events = () => player.record.ActivityManager;
const periodPayments = () => [
  events().NewPlayerAccumulateRechargeMgr.PeriodPay,
  events().AccumulateRechargeMgr.PeriodPay,
];
const claim = (TaskId: unknown, ActId: unknown = NEWCOMER) =>
  sendRequest(player, "RechargeActGetReward", { ActId, TaskId });
const takeGift = (ExchangeId: number) =>
  sendRequest(player, "ExchangeItem", { ExchangeId, ExchangeCount: 1 });

function spend(us_price: number, content = [`${GEM}:1`]) {
  const product = { productId: "pack", content, us_price } as Parameters<(typeof purchaseEffects)[number]>[1];
  settleIfDue(player);
  for (const effect of purchaseEffects) effect(player, product);
}

it("grants each spending reward once, and doesn't count purchases of token coins", () => {
  spend(99, ["11011007:9900"]);
  spend(2.99);
  expect([periodPayments()[0], claim(FIRST).Code]).toEqual([3, Code.Locked]);
  spend(1.99);
  expect(periodPayments()[0]).toBe(5);
  expect(claim(FIRST)).toEqual({ Code: Code.Ok, Rewards: { [GEM]: 3000 } });
  expect(claim(FIRST).Code).toBe(Code.AlreadyClaimed);
  expect(claim(SECOND).Code).toBe(Code.Locked);
  expect(claim(FIRST, ALL).Code).toBe(Code.IllegalParameter);
  expect(claim(77).Code).toBe(Code.IllegalParameter);
  expect(claim("x").Code).toBe(Code.IllegalParameter);
});

it("charges and counts yuan if prices are shown in yuan", () => {
  const coins = getOrCreateStack(player.record, 11011007);
  coins.Count = 3001;
  settleIfDue(player);
  money.useUSDollar = false;
  expect(sendRequest(player, "GameTokenBuyProduct", { ProductId: "H5_P20551_BS30" }).Code).toBe(Code.Ok);
  expect(coins.Count).toBe(1);
  expect(periodPayments()[0]).toBe(30);
  expect(claim(FIRST).Code).toBe(Code.Ok);
  expect(claim(SECOND).Code).toBe(Code.Locked);
});

it("rounds up totals that older versions stored, so that 9.98 unlocks the reward for 10", () => {
  sendRequest(player, "VipFlag");
  events().NewPlayerAccumulateRechargeMgr.PeriodPay = 4.99 + 4.99;
  events().GameTokenActMgr.GameTokenNum = 1999 + 999;
  sendRequest(player, "VipFlag");
  expect([periodPayments()[0], claim(FIRST).Code, claim(SECOND).Code]).toEqual([10, Code.Ok, Code.Ok]);
  expect(sendRequest(player, "GetGameTokenProcessReward", { RewardId: 6 }).Code).toBe(Code.Ok);
});

it("runs one event in a player's first week, and another one afterwards", () => {
  spend(5);
  expect(periodPayments()).toEqual([5, 0]);
  expect(takeGift(13).Code).toBe(Code.Ok);
  expect(takeGift(13).Code).toBe(Code.AlreadyClaimed);
  expect(takeGift(14).Code).toBe(Code.Locked);
  expect(events().NewPlayerAccumulateRechargeMgr.lastGetFree).toBeGreaterThan(0);
  clock.shiftWallClock(8 * TIME_ONE_DAY_MSEC);
  spend(5);
  expect(periodPayments()).toEqual([5, 5]);
  expect(claim(FIRST).Code).toBe(Code.JustEnded);
  expect(claim(1001, ALL).Code).toBe(Code.Ok);
  expect([takeGift(13).Code, takeGift(14).Code]).toEqual([Code.JustEnded, Code.Ok]);
  // The clock is set back to before the event.
  clock.shiftWallClock(-TIME_ONE_DAY_MSEC / 2);
  sendRequest(player, "VipFlag");
  expect(periodPayments()).toEqual([5, 5]);
});

it("gives the free gifts of the new-player weeks and the adventurer event only while these run", () => {
  const take = () => [21, 22, 23].map((gift) => takeGift(gift).Code);
  // The adventurer event only starts when the server is some days old.
  expect([take(), take()]).toEqual([
    [Code.Ok, Code.Ok, Code.Locked],
    [Code.AlreadyClaimed, Code.AlreadyClaimed, Code.Locked],
  ]);
  clock.shiftWallClock(12 * TIME_ONE_DAY_MSEC);
  expect(take()).toEqual([Code.JustEnded, Code.JustEnded, Code.Ok]);
  clock.shiftWallClock(5 * TIME_ONE_DAY_MSEC);
  expect(take()).toEqual([Code.JustEnded, Code.JustEnded, Code.JustEnded]);
});
