import { beforeEach, expect, it } from "vitest";
import { clock } from "#engine/clock";
import { countItem, give } from "#server/game/bag";
import { EXPERIENCE_CRYSTAL_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { setMainProgress } from "../gear/game_with_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { RING_DUST_ID } from "../support/items";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

const SENIOR_TICKET_ID = 11022010;
const EMBER_ID = 11022011;
const SHOP_ID = 2;
const DUST_OFFER_ID = 11;
const CRYSTAL_OFFER_ID = 16;

let player: Player;
beforeEach(() => {
  seedRandom(1);
  player = createNewPlayer();
  player.record.UgcManager.serverOpenTime = 1;
});

const draw = (DrawType: unknown, DrawCount: unknown) =>
  sendRequest(player, "ArtifactDraw", { DrawType, DrawCount });
const getDrawState = (type: number) => player.record.ArtifactManager.ArtifactDraw.get(type);
const getTier = (id: string | number) => Math.floor(Number(id) / 1000) % 10;

it("opens with a free draw, and offers the next one eight hours later", () => {
  expect(draw(1, 1).Code).toBe(Code.Locked);
  expect(getDrawState(1)).toBeUndefined();
  setMainProgress(player.record, ALL_UNLOCKED_STAGE_ID, 51010045);
  // Even a refused draw opens the forge.
  expect(draw(1, 2).Code).toBe(Code.TooFewItems);
  expect(getDrawState(1)?.NextFreeTime).toBe(0);
  const { Code: code, Rewards } = draw(1, 1);
  const [[id, count]] = Object.entries(Rewards);
  expect(code).toBe(Code.Ok);
  expect(count).toBe(1);
  expect(player.record.ArtifactManager.Artifacts.get(id)?.Count).toBe(1);
  expect(getDrawState(1)?.NextFreeTime).toBe(Math.floor(clock.now() / 1000) + 8 * 3600);
  expect(draw(1, 1).Code).toBe(Code.TooFewItems);
});

it("accepts tickets, and guarantees better rings after bad luck and after many draws", () => {
  setMainProgress(player.record, ALL_UNLOCKED_STAGE_ID, 51010045);
  give(player.record, [
    { itemId: RING_DUST_ID, count: 3 },
    { itemId: SENIOR_TICKET_ID, count: 400 },
  ]);
  expect(draw(3, 1).Code).toBe(Code.IllegalParameter);
  expect(draw(2, 0).Code).toBe(Code.IllegalParameter);
  expect(draw(2, -1).Code).toBe(Code.IllegalParameter);
  expect(draw(2, 401).Code).toBe(Code.TooFewItems);
  expect(draw(1, 3).Code).toBe(Code.Ok);
  expect(countItem(player.record, RING_DUST_ID)).toBe(0);
  let unlucky = 0;
  for (let i = 0; i < 400; i++) {
    const [tier] = Object.keys(draw(2, 1).Rewards).map(getTier);
    expect(tier).toBeGreaterThanOrEqual(4);
    unlucky = tier >= 5 ? 0 : unlucky + 1;
    expect(unlucky).toBeLessThanOrEqual(9);
  }
  const { ArtifactExtra } = player.record.ArtifactManager;
  expect(ArtifactExtra.Count).toBe(403);
  expect(countItem(player.record, SENIOR_TICKET_ID)).toBe(0);
  ArtifactExtra.Count = 21;
  expect(sendRequest(player, "ArtifactExtraReward").Code).toBe(Code.Ok);
  expect(sendRequest(player, "ArtifactExtraReward").Code).toBe(Code.TooFewItems);
  expect(ArtifactExtra.Count).toBe(1);
});

it("exchanges the embers from its draws for items, up to a weekly limit", () => {
  const exchange = (GoodsId: unknown, ExcahngeCount: unknown, ShopId: unknown = SHOP_ID) =>
    sendRequest(player, "ShopExchange", { ShopId, GoodsId, ExcahngeCount }).Code;
  expect(exchange(DUST_OFFER_ID, 1)).toBe(Code.Locked);
  setMainProgress(player.record, ALL_UNLOCKED_STAGE_ID, 51010045);
  give(player.record, [{ itemId: RING_DUST_ID, count: 100 }]);
  draw(1, 100);
  expect(countItem(player.record, EMBER_ID)).toBe(100);
  const { Code: code, NextRefreshTime } = sendRequest(player, "ShopMainInfo", { ShopId: SHOP_ID });
  expect(code).toBe(Code.Ok);
  expect(NextRefreshTime).toBeGreaterThan(clock.now());
  const shopItems = player.record.ShopMgr.get(SHOP_ID)?.CircleStats;
  const stock = shopItems?.get(DUST_OFFER_ID);
  for (const item of shopItems?.values() ?? []) item.RandomDiscount = 0.8;

  expect(exchange(DUST_OFFER_ID, 6)).toBe(Code.SoldOut);
  expect(exchange(DUST_OFFER_ID, 0)).toBe(Code.IllegalParameter);
  expect(exchange(41, 1)).toBe(Code.IllegalParameter);
  expect(exchange(41, 1, 99)).toBe(Code.Locked);
  expect(exchange(DUST_OFFER_ID, 5)).toBe(Code.Ok);
  expect(countItem(player.record, EMBER_ID)).toBe(60);
  expect(countItem(player.record, RING_DUST_ID)).toBe(25);
  expect(exchange(DUST_OFFER_ID, 1)).toBe(Code.SoldOut);
  expect(stock?.CircleBuyCount).toBe(5);

  // Permanent offers of other shops have no random discount, because it would be permanent as well.
  const lasting = [101, 102].flatMap((ShopId) => {
    sendRequest(player, "ShopMainInfo", { ShopId });
    return player.record.ShopMgr.get(ShopId)?.CircleStats.values() ?? [];
  });
  expect(lasting.length).toBeGreaterThan(5);
  expect(lasting.every(({ RandomDiscount }) => RandomDiscount === 1)).toBe(true);
  expect(exchange(CRYSTAL_OFFER_ID, 31)).toBe(Code.TooFewItems);
  expect(exchange(CRYSTAL_OFFER_ID, 30)).toBe(Code.Ok);
  expect(countItem(player.record, EMBER_ID)).toBe(0);
  expect(countItem(player.record, EXPERIENCE_CRYSTAL_ID)).toBe(300);

  const expireStock = () => {
    (player.record.ShopMgr.get(SHOP_ID) as { NextRefreshTime: number }).NextRefreshTime = clock.now();
  };
  expireStock();
  sendRequest(player, "ShopMainInfo", { ShopId: SHOP_ID });
  const refilled = player.record.ShopMgr.get(SHOP_ID)?.CircleStats.get(DUST_OFFER_ID);
  expect(refilled?.CircleBuyCount).toBe(0);

  // If a discount ends while the player is choosing, the exchange is refused instead of charging a price they
  // haven't seen.
  give(player.record, [{ itemId: EMBER_ID, count: 100 }]);
  Object.assign(refilled ?? {}, { RandomDiscount: 0.1 });
  expireStock();
  expect(exchange(DUST_OFFER_ID, 1)).toBe(Code.Wait);
  expect(countItem(player.record, EMBER_ID)).toBe(100);
  expect(exchange(DUST_OFFER_ID, 1)).toBe(Code.Ok);
});
