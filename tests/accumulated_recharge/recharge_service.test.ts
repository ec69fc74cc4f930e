import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { getOrCreateStack } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settleIfDue } from "#server/game/settle";
import { money } from "#server/game/shop/prices";
import { purchaseEffects } from "#server/game/shop/purchase_effects";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const NEW_PLAYER_EVENT_ID = 14;
const RECURRING_EVENT_ID = 15;
const FIRST_STEP_ID = 1;
const SECOND_STEP_ID = 2;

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

const getActivityRecord = () => player.record.ActivityManager;
const getPeriodPayments = () => [
  getActivityRecord().NewPlayerAccumulateRechargeMgr.PeriodPay,
  getActivityRecord().AccumulateRechargeMgr.PeriodPay,
];
const claim = (TaskId: unknown, ActId: unknown = NEW_PLAYER_EVENT_ID) =>
  sendRequest(player, "RechargeActGetReward", { ActId, TaskId });
const claimGift = (ExchangeId: number) =>
  sendRequest(player, "ExchangeItem", { ExchangeId, ExchangeCount: 1 });

function spend(us_price: number, content = [`${GEM_ID}:1`]) {
  const product = { productId: "pack", content, us_price } as Parameters<(typeof purchaseEffects)[number]>[1];
  settleIfDue(player);
  for (const effect of purchaseEffects) effect(player, product);
}

it("grants each spending reward once, and doesn't count purchases of token coins", () => {
  spend(99, ["11011007:9900"]);
  spend(2.99);
  expect(getPeriodPayments()[0]).toBe(3);
  expect(claim(FIRST_STEP_ID).Code).toBe(Code.Locked);
  spend(1.99);
  expect(getPeriodPayments()[0]).toBe(5);
  expect(claim(FIRST_STEP_ID)).toEqual({ Code: Code.Ok, Rewards: { [GEM_ID]: 3000 } });
  expect(claim(FIRST_STEP_ID).Code).toBe(Code.AlreadyClaimed);
  expect(claim(SECOND_STEP_ID).Code).toBe(Code.Locked);
  expect(claim(FIRST_STEP_ID, RECURRING_EVENT_ID).Code).toBe(Code.IllegalParameter);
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
  expect(getPeriodPayments()[0]).toBe(30);
  expect(claim(FIRST_STEP_ID).Code).toBe(Code.Ok);
  expect(claim(SECOND_STEP_ID).Code).toBe(Code.Locked);
});

it("runs one event in a player's first week, and another one afterwards", () => {
  spend(5);
  expect(getPeriodPayments()).toEqual([5, 0]);
  expect(claimGift(13).Code).toBe(Code.Ok);
  expect(claimGift(13).Code).toBe(Code.AlreadyClaimed);
  expect(claimGift(14).Code).toBe(Code.Locked);
  expect(getActivityRecord().NewPlayerAccumulateRechargeMgr.lastGetFree).toBeGreaterThan(0);
  clock.shiftWallClock(8 * TIME_ONE_DAY_MSEC);
  spend(5);
  expect(getPeriodPayments()).toEqual([5, 5]);
  expect(claim(FIRST_STEP_ID).Code).toBe(Code.JustEnded);
  expect(claim(1001, RECURRING_EVENT_ID).Code).toBe(Code.Ok);
  expect(claimGift(13).Code).toBe(Code.JustEnded);
  expect(claimGift(14).Code).toBe(Code.Ok);
  // If the clock is set back to before the event, the payments still count.
  clock.shiftWallClock(-TIME_ONE_DAY_MSEC / 2);
  sendRequest(player, "VipFlag");
  expect(getPeriodPayments()).toEqual([5, 5]);
});

it("gives the free gifts of the new-player weeks and the adventurer event only while these run", () => {
  const claimGifts = () => [21, 22, 23].map((gift) => claimGift(gift).Code);
  // The adventurer event only starts when the server is some days old.
  expect(claimGifts()).toEqual([Code.Ok, Code.Ok, Code.Locked]);
  expect(claimGifts()).toEqual([Code.AlreadyClaimed, Code.AlreadyClaimed, Code.Locked]);
  clock.shiftWallClock(12 * TIME_ONE_DAY_MSEC);
  expect(claimGifts()).toEqual([Code.JustEnded, Code.JustEnded, Code.Ok]);
  clock.shiftWallClock(5 * TIME_ONE_DAY_MSEC);
  expect(claimGifts()).toEqual([Code.JustEnded, Code.JustEnded, Code.JustEnded]);
});
