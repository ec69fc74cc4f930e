import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { getOrCreateStack } from "#server/game/bag";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const FIRST_TIER_ID = "H5_P20551_SC01_6";
const SECOND_TIER_ID = "H5_P20551_SC01_30";
const SECOND_STAGE_ID = 220103105;

let player: Player;
let time: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  time = installFakeClock();
  player = createNewPlayer();
});
afterEach(() => time.restore());

const getTiers = () => player.record.ActivityManager.MultiRechargeMgr.MultiRechargeItems;
const claim = (ProId: unknown, Day: unknown) =>
  sendRequest(player, "Get_Muilt_Recharge_Rewards", { ProId, Day });
const claimAll = () => sendRequest(player, "Get_All_Muilt_Recharge_Rewards");

function setProgress(stage: number) {
  player.record.MaxProgress = stage;
  settle(player);
}

function buy(ProductId: string) {
  getOrCreateStack(player.record, TOKEN_COIN_ID).Count = 10_000;
  return sendRequest(player, "GameTokenBuyProduct", { ProductId }).Code;
}

it("offers one tier after the other", () => {
  expect(getTiers().size).toBe(0);
  setProgress(220101105);
  expect(getTiers().keys()).toEqual(["102"]);
  expect(claim(FIRST_TIER_ID, 1).Code).toBe(Code.Wait);
  expect(buy(FIRST_TIER_ID)).toBe(Code.Ok);
  // A purchase unlocks the next tier, whatever the player's progress.
  expect(getTiers().keys()).toEqual(["102", "103"]);
  setProgress(SECOND_STAGE_ID);
  expect(getTiers().size).toBe(2);
});

it("gives each day's reward of a bought tier once, when that day has come", () => {
  setProgress(220101105);
  buy(FIRST_TIER_ID);
  expect(claim(FIRST_TIER_ID, 1)).toMatchObject({ Code: Code.Ok, Rewards: { [GEM_ID]: 1500 } });
  expect(claim(FIRST_TIER_ID, 1).Code).toBe(Code.AlreadyClaimed);
  expect(claim(FIRST_TIER_ID, 2).Code).toBe(Code.Wait);
  for (const day of [0, 4, -1, 1.5, "x", null])
    expect(claim(FIRST_TIER_ID, day).Code).toBe(Code.IllegalParameter);
  expect(claim("H5_P20551_SC02_30", 1).Code).toBe(Code.IllegalParameter);
  expect(claim(null, 1).Code).toBe(Code.IllegalParameter);

  time.advance(2 * TIME_ONE_DAY_MSEC - 1000);
  expect(claim(FIRST_TIER_ID, 2)).toEqual({ Code: Code.Ok, Rewards: { [GEM_ID]: 3000 } });
  expect(claim(FIRST_TIER_ID, 3).Code).toBe(Code.Wait);
  time.advance(1000);
  buy(SECOND_TIER_ID);
  const { Code: code, Rewards } = claimAll();
  expect(code).toBe(Code.Ok);
  expect(Rewards[11061005]).toBe(1);
  expect(Rewards[GEM_ID]).toBeGreaterThanOrEqual(5000);
  expect(claimAll().Code).toBe(Code.AlreadyClaimed);
  expect(getTiers().get(102)?.ReceiveDays.values()).toEqual([1, 1, 1]);
  expect(getTiers().get(103)?.ReceiveDays.values()).toEqual([1, 0, 0]);
});
