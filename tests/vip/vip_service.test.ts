import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { countItem, getOrCreateStack } from "#server/game/bag";
import { GameService } from "#server/game/game_service";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import { Code } from "#server/game/request_error";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { getVipExperience } from "#server/game/shop/vip";
import { setMainProgress } from "../gear/game_with_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { VIP_EXPERIENCE_ID } from "../support/items";

let clock: ReturnType<typeof installFakeClock>;
let player: ReturnType<typeof createNewPlayer>;
beforeEach(() => {
  clock = installFakeClock();
  player = createNewPlayer();
  setMainProgress(player.record, 220103056, 51010040);
});
afterEach(() => clock.restore());

it("gives a reward once a day, and more for consecutive days", () => {
  const claim = () => sendRequest(player, "NewVipGetExp");
  expect(claim()).toEqual({ Code: Code.Ok, CurrExp: 100, AddExp: 100 });
  expect(claim()).toEqual({ Code: Code.AlreadyClaimed });
  clock.advance(TIME_ONE_DAY_MSEC);
  expect(claim()).toEqual({ Code: Code.Ok, CurrExp: 250, AddExp: 150 });
  clock.advance(2 * TIME_ONE_DAY_MSEC);
  expect(claim().AddExp).toBe(100);
});

it("sells the packs of reached levels, up to their limit", () => {
  const { record } = player;
  const buy = (Level: unknown) =>
    sendRequest(player, "NewVipGetReward", { Level, Selects: [], SelectType: 2 });
  expect(buy(1).Code).toBe(Code.TooFewItems);
  getOrCreateStack(record, GEM_ID).Count = 5000;
  expect([1, 1, 1, 1, 2, 0, "x"].map((level) => buy(level).Code)).toEqual([
    Code.Ok,
    Code.Ok,
    Code.Ok,
    Code.AlreadyClaimed,
    Code.IllegalParameter,
    Code.IllegalParameter,
    Code.IllegalParameter,
  ]);
  expect(record.BagManager.get(GEM_ID)?.Count).toBe(3500);
  expect(record.NewVipMgr.RewardTimes.get(1)).toBe(3);
  const coins = record.CoinAdditionProp.Value;
  getOrCreateStack(record, VIP_EXPERIENCE_ID).Count = 500;
  const gift = sendRequest(player, "NewVipGetDailyReward", { Selects: [], SelectType: 2 });
  expect(gift.Rewards[GEM_ID]).toBe(150);
  expect(sendRequest(player, "NewVipGetDailyReward", {}).Code).toBe(Code.AlreadyClaimed);
  expect(record.CoinAdditionProp.Value).toBeCloseTo(coins + 0.05);
  getOrCreateStack(record, VIP_EXPERIENCE_ID).Count = 10_000_000;
  sendRequest(player, "VipFlag");
  expect(record.CoinAdditionProp.Value, "on the highest level").toBeCloseTo(2.5);
});

it("opens one box for each choice, and keeps the others for later", () => {
  const { record } = player;
  const BOX_ID = 12000115;
  const FRAGMENT_ID = 11062006;
  getOrCreateStack(record, GEM_ID).Count = 10_000;
  getOrCreateStack(record, VIP_EXPERIENCE_ID).Count = 500_000;
  const { Rewards } = sendRequest(player, "NewVipGetReward", { Level: 10, Selects: [1], SelectType: 2 });
  expect(Rewards[FRAGMENT_ID]).toBe(10);
  expect(Rewards[BOX_ID]).toBe(59);
  expect(record.BagManager.get(BOX_ID)?.Count).toBe(59);
});

it("gives no daily reward before the shop is unlocked", () => {
  const newPlayer = createNewPlayer(8);
  newPlayer.record.GameSimpleTaskManager.add(51010001, new GameEntity.GameSimpleTask());
  expect(sendRequest(newPlayer, "NewVipGetExp").Code).toBe(Code.Locked);
});

it("gives experience for every purchase in the store, and gems for the first one", () => {
  const service = new GameService(undefined as never, player.players);
  const credit = createCreditPurchase(service);
  const getItemCounts = () =>
    [VIP_EXPERIENCE_ID, TOKEN_COIN_ID, GEM_ID].map((item) => countItem(player.record, item));
  const countsAfterPurchases = [1, 2].map(() => {
    credit({ userId: player.id, product: "H5_P20551_DB30", extraProduct: "" });
    return getItemCounts();
  });
  service.close();
  expect(countsAfterPurchases).toEqual([
    [300, 500, 6000],
    [600, 1000, 6000],
  ]);
  // The chat uses `TotalPayCNY` to decide whether the player may write.
  expect(player.record.PayStatsManager).toMatchObject({ FirstPayCNY: 30, TotalPayCNY: 60, TotalPayCnt: 2 });
});

it("gives experience by the price, unless the product contains its own", () => {
  const getExperience = (content: string[]) => getVipExperience({ price: 68, content } as never).count;
  expect(getExperience(["11011001:5"])).toBe(680);
  expect(getExperience(["11190101:680"])).toBe(0);
});
