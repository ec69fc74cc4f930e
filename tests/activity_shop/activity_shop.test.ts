import { beforeAll, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GF } from "#scripts/global/definitions/global_functions";
import type { ActivityShop } from "#scripts/offers/activity_shop/activity_shop";
import { ActivityShopData } from "#scripts/offers/activity_shop/activity_shop_data";
import { give } from "#server/game/bag";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { MAGIC_FEATHER_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame } from "../support/real_services";

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
}, 60_000);

it("sells an event's items until they are sold out", async () => {
  give(play.player.record, [{ itemId: MAGIC_FEATHER_ID, count: 3 }]);
  play.services.service.deliver();
  const window = await game.openWindow<ActivityShop>("activity_shop" as never, {
    actId: 7,
    itemId: MAGIC_FEATHER_ID,
  });
  expect(window.count.text).toBe("x3");
  expect(ActivityShopData.getCurCanBuyProductId()[0]).toBe("H5_P20551_ACT7_6");
  const [cell] = await game.waitUntil(() => {
    const cells = window.list.itemInitCompleted ? window.list.getVisibleCellList() : [];
    return cells.length > 0 ? cells : undefined;
  });
  await game.play(0.3);
  const pay = vi.spyOn(GF, "gamePay").mockReturnValue(undefined as never);
  game.tap(cell.node.find("buy:but") as Node);
  expect(pay.mock.calls[0][0]).toMatchObject({ productId: "H5_P20551_ACT7_6" });

  const credit = createCreditPurchase(play.services.service);
  const buy = () => credit({ userId: 1001, product: "H5_P20551_ACT7_6", extraProduct: "" });
  expect([buy(), buy()], "the pack is sold once a week").toEqual([true, false]);
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.play(0.5);
  expect(ActivityShopData.getCurCanBuyProductId().at(-1)).toBe("H5_P20551_ACT7_6");
});
