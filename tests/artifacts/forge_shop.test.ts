import { expect, it } from "vitest";
import type { Node } from "#engine/node";
import { Sprite } from "#engine/widgets/sprite";
import { ArtifactShopItem } from "#scripts/artifacts/artifact_shop_item";
import { ArtifactShopView } from "#scripts/artifacts/artifact_shop_view";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { CommonExchangeWindow } from "#scripts/commons/goods/common_exchange_window";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { getOrCreateStack } from "#server/game/bag";
import { setMainProgress } from "../gear/game_with_gear";
import { expireShop } from "../support/expire_shop";
import { RING_DUST_ID } from "../support/items";
import { openGame } from "../support/open_game";
import { playUnlockedGame } from "../support/real_services";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

const EMBER_ID = 11022011;
const DUST_OFFER_ID = 11;
/** Box with a hero, which the shop trades for crowns. */
const HERO_BOX_ID = 12000114;
const HERO_BOX_OFFER_INDEX = 7;

it("exchanges embers, and updates its items after a restock", { timeout: 60_000 }, async () => {
  const game = await openGame();
  const { player, services } = await playUnlockedGame(game);
  player.record.UgcManager.serverOpenTime = 1;
  setMainProgress(player.record, ALL_UNLOCKED_STAGE_ID, 51010045);
  getOrCreateStack(player.record, EMBER_ID).Count = 100;
  services.service.deliver();
  await game.play(0.5);

  Jump.to(JumpTarget.ArtifactForge, { pIndex: 1 });
  const window = await game.findWindow<BaseWindow>("artifact_forge_window");
  // The event's visitor hides on the other page, because it would cover an item on this one.
  const visitor = await game.waitUntil(() => window.node.getChildByName("linkage86_find_icon"));
  const getTab = (number: number) => window.node.find(`windowNode.bottom.tabs.Toggle${number}`) as Node;
  await game.play(0.1);
  expect(visitor.active).toBe(false);
  await game.tapAndWait(getTab(1));
  expect(visitor.active).toBe(true);
  await game.tapAndWait(getTab(2));

  const getItems = () =>
    window.node.getComponentsInChildren(ArtifactShopItem).filter(({ node }) => node.activeInHierarchy);
  const [dust] = (await game.waitUntil(() => getItems().length > 3 && getItems())) as ArtifactShopItem[];
  const stock = player.record.ShopMgr.get(2)?.CircleStats.values() ?? [];
  const price = 10 * (stock[0]?.RandomDiscount ?? 1);
  expect(dust.limitLabel.text).toBe("Limit 5/5");
  expect(dust.costView.count.text).toBe(`100/${price}`);

  const list = window.node.getComponentInChildren(ArtifactShopView)?.list;
  await game.waitUntil(() => list?.isItemInitCompleted());
  await game.play(0.5);
  game.tap(dust.buyButton.node);
  const chooser = await game.findWindow<BaseWindow>("common_exchange_window");
  game.tap(chooser.node.find("window.max:but") as Node);
  game.tap(chooser.node.find("window.sure:but") as Node);
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  expect([EMBER_ID, RING_DUST_ID].map((id) => GameDataPlayer.getItemCount(id))).toEqual([
    100 - 5 * price,
    25,
  ]);
  expect(dust.limitLabel.text).toBe("Limit 0/5");
  expect(dust.soldOut.active).toBe(true);
  expect(dust.buyButton.node.active).toBe(false);

  game.clock.advance(7 * TIME_ONE_DAY_MSEC);
  await game.play(2);
  expect(dust.limitLabel.text).toBe("Limit 5/5");
  expect(dust.soldOut.active).toBe(false);

  // The player buys on another device while this one is asleep.
  services.disconnect();
  for (const item of player.record.ShopMgr.get(2)?.CircleStats.values() ?? []) item.CircleBuyCount = 2;
  services.signIn(player.id);
  await game.play(2);
  expect(dust.limitLabel.text).toBe("Limit 3/5");

  // A discount ends while the player is choosing. The exchange is refused, and the new price is shown before
  // the next tap.
  expireShop(player, 2);
  dust.onClickBuy();
  (await game.findWindow<CommonExchangeWindow>("common_exchange_window")).onClickSure();
  await game.play(0.5);
  const newPrice = 10 * (player.record.ShopMgr.get(2)?.CircleStats.get(DUST_OFFER_ID)?.RandomDiscount ?? 0);
  const [, shownPrice] = dust.costView.count.text.split("/");
  expect(dust.limitLabel.text).toBe("Limit 5/5");
  expect(Number(shownPrice)).toEqual(newPrice);

  // On a slow connection, the player buys the next item before the first one has arrived.
  getOrCreateStack(player.record, EMBER_ID).Count = 10_000;
  services.service.deliver();
  await game.play(0.5);
  await services.delayResponses(async () => {
    for (const item of getItems().slice(0, 2)) {
      item.onClickBuy();
      (await game.findWindow<CommonExchangeWindow>("common_exchange_window")).onClickSure();
    }
  });
  await game.play(1);
  const shopItems = player.record.ShopMgr.get(2)?.CircleStats.values() ?? [];
  expect(shopItems.slice(0, 3).map(({ CircleBuyCount }) => CircleBuyCount)).toEqual([1, 1, 0]);

  // Some items cost something else than embers. If the player has too few, the price's icon stays in color.
  list?.scrollToIndexItem(HERO_BOX_OFFER_INDEX);
  await game.play(0.5);
  const getCrownOffer = () => {
    const offer = getItems().find(({ nameLabel }) => nameLabel.text === "Crown") as ArtifactShopItem;
    const { buyButton, costView } = offer;
    const isButtonGray = buyButton.node.getComponent(Sprite)?.gray;
    return [costView.count.text.split("/")[0], isButtonGray, costView.icon.gray];
  };
  expect(getCrownOffer()).toEqual(["0", true, false]);
  getOrCreateStack(player.record, HERO_BOX_ID).Count = 5;
  services.service.deliver();
  await game.play(0.5);
  expect(getCrownOffer()).toEqual(["5", false, false]);
});
