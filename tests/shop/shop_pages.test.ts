import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ProductCard } from "#scripts/commons/shop/product_card";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { ShopDayItem1 } from "#scripts/commons/shop/shop_day_item1";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump } from "#scripts/global/definitions/jump";
import type { HallScene } from "#scripts/hall/hall_scene";
import type { ShopSpreeView } from "#scripts/shop/shop_day_view";
import { ShopDiamondItem } from "#scripts/shop/shop_diamond_item";
import { ShopGiftItem } from "#scripts/shop/shop_gift_item";
import type { ShopGiftView } from "#scripts/shop/shop_gift_view";
import { ShopTokenCoinItem } from "#scripts/shop/shop_token_coin_item";
import type { ShopTokenView } from "#scripts/shop/shop_token_coin_view";
import type { ShopView } from "#scripts/shop/shop_view";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, resetGame, startServices } from "../support/real_services";

let game: OpenGame;
let services: ReturnType<typeof startServices>;
let hall: HallScene;

beforeAll(async () => {
  game = await openGame();
  services = startServices();
  services.signIn();
  SystemInfo.unLockAll = true;
  hall = await enterHall(game);
}, 60_000);

/** Moves the player to a stage, on which the offered products depend. */
async function reach(stage: number) {
  (services.players.get(1001) as Player).record.MaxProgress = stage;
  services.service.deliver();
  await game.play(0.5);
}

beforeEach(async () => {
  await resetGame(game);
  await reach(0);
});

function openTab(pages: number) {
  const { SHOP } = Const.BOTTOM_TOGGLE;
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, SHOP, { checkIndex: true, jumpData: { pages } });
}

/** Opens a page of the shop, and waits until it is filled. */
async function openPage<Page>(pages: number, name: ComponentName) {
  openTab(pages);
  const page = await game.waitUntil(() => hall.node.getComponentInChildren(name));
  await game.play(3);
  return page as unknown as Page & { node: Node };
}

const buy = (product: string) =>
  createCreditPurchase(services.service)({ userId: 1001, product, extraProduct: "" });
const countRewardWindows = () => ViewFactory.findView("reward_show_window").length;

it("lists the daily and weekly packs, with the free gems first", async () => {
  const page = await openPage<ShopSpreeView>(3, "shop_day_view");
  const cards = page.node.getComponentsInChildren(ShopDayItem1).filter(({ node }) => node.active);
  const names = cards.map((card) => core.I18N.getCfgString(card.nameLabel.text));
  expect(names).toEqual([
    "Free Gems",
    "Summon Snack",
    "Hero Snack",
    "Training Snack",
    ...["Summon Feast", "Hero Feast", "Training Feast"],
  ]);
  const [free, snack] = cards;
  expect([free, snack].map((card) => card.freeButton.node.active)).toEqual([true, false]);
  const gems = GameDataPlayer.getItemCount(GEM_ID);
  const windows = countRewardWindows();
  game.tap(free.freeButton.node);
  free.onClickFree();
  await game.play(1);
  expect(GameDataPlayer.getItemCount(GEM_ID)).toBe(gems + 100);
  expect(free.freeButton.node.active).toBe(false);
  expect(free.buyButton.interactable).toBe(false);
  expect(countRewardWindows()).toBe(windows + 1);
});

it("can reuse a cell for a pack, a free gift, and a pack again", async () => {
  const page = await openPage<ShopSpreeView>(3, "shop_day_view");
  const [, card] = page.node.getComponentsInChildren(ShopDayItem1).filter(({ node }) => node.active);
  const [pack] = ShopData.getDayWeekShops().flatMap((id) => ShopData.getProductInfo(id) ?? []);
  const gift = ConfigLoad.ExchangeItemsConfigData.getOne(1) as TableRow<"ExchangeItemsConfigData">;
  const names = [pack, { ...gift, cycle_typeId: "free" as const, displayName: "Gift" }, pack].map((offer) => {
    card.initUI(offer);
    return card.nameLabel.text;
  });
  expect(names).toEqual(["Summon Snack", "Gift", "Summon Snack"]);
});

it.each([
  [11012002, 2],
  [11012001, 3],
])("sells item %i on page %i", async (item, page) => {
  openTab(0);
  await game.play(0.5);
  Jump.goToItemGetWay(item);
  await game.play(0.5);
  expect(hall.node.getComponentInChildren<ShopView>("shop_view")?.tabs.getTabIdx()).toBe(page);
});

it("stops adding cards to a page that was left", async () => {
  const error = vi.spyOn(console, "error").mockReturnValue(undefined);
  openTab(2);
  await game.waitUntil(() => hall.node.getComponentInChildren(ShopGiftItem));
  openTab(3);
  await game.play(1);
  expect(error).not.toHaveBeenCalled();
  error.mockRestore();
});

it("removes a bought pack from its page, and shows its contents", async () => {
  const page = await openPage<ShopGiftView>(2, "shop_gift_view");
  const countGifts = () =>
    page.node.getComponentsInChildren(ShopGiftItem).filter(({ node }) => node.active).length;
  const before = countGifts();
  const windows = countRewardWindows();
  expect(before).toBeGreaterThan(3);
  buy("H5_P20551_Gift01_6");
  await game.play(0.5);
  expect(countGifts()).toBe(before - 1);
  expect(countRewardWindows()).toBe(windows + 1);
  // The store may take so long that the player has left the page.
  openTab(0);
  buy("H5_P20551_Gift03_18");
  await game.play(2);
  expect(countRewardWindows()).toBe(windows + 2);
});

it("gives a bonus only with the first purchase of a pack of token coins", async () => {
  const page = await openPage<ShopTokenView>(1, "shop_token_coin_view");
  const packs = page.node.getComponentsInChildren(ShopTokenCoinItem);
  expect(packs).toHaveLength(7);
  // The weekly pack has no bonus.
  expect(packs.map((pack) => pack.bonus.active)).toEqual([true, true, true, true, true, true, false]);
  const gems = GameDataPlayer.getItemCount(GEM_ID);
  for (let count = 0; count < 2; count++) {
    expect(buy("H5_P20551_DB6")).toBe(true);
    await game.play(0.5);
  }
  expect(packs[0].bonus.active).toBe(false);
  expect(GameDataPlayer.getItemCount(GEM_ID)).toBe(gems + 1200);
  expect(GameDataPlayer.getItemCount(Const.ITEMS.TokenCoin)).toBe(2 * 100);
  SystemInfo.useUSDollar = false;
  Notifier.trigger(GameEventType.GAME_DATA_SHOP);
  expect(packs[0].priceLabel.text).toBe("￥6");
});

it("shows the bonus of a gem pack for this purchase and later ones", async () => {
  const page = await openPage<ShopTokenView>(1, "shop_token_coin_view");
  const getBonusTexts = () =>
    page.node.getComponentsInChildren(ShopDiamondItem).map((pack) => pack.bonusCountLabel.text);
  expect(getBonusTexts().slice(0, 2)).toEqual(["+1500\nThen +0", "+8800\nThen +1200"]);
  buy("H5_P20551_BS30");
  await game.play(0.5);
  expect(getBonusTexts()[1]).toBe("+1200");
});

it.each([
  ["1:H5_P20551_Daily01_6|H5_P20551_Daily02_12", 11014001, "Hero Snack"],
  ["2:H5_P20551_Gift02_12", GEM_ID, "Armor Basket"],
])("offers %s to a player who lacks an item", async (source, good_id, name) => {
  const obtainWay = {
    good_id,
    desc: "i18n_3",
    jump_fun: 0,
    icon: "daily",
    jump_desc: "",
    productgroup: [source],
  };
  const window = await game.openWindow<BaseWindow>("obtain_window", obtainWay);
  const card = await game.waitUntil(() => window.node.getComponentInChildren(ProductCard));
  // Wait until earlier purchases have been shown.
  await game.play(2);
  expect(core.I18N.getCfgString(card.nameLabel.text)).toBe(name);
  const before = countRewardWindows();
  buy(source.split(/[:|]/).at(-1) ?? "");
  await game.play(2);
  expect(countRewardWindows()).toBe(before + 1);
  window.close();
});

it.each([
  ["shop_day_view", 3, ["Digger's Snack", "Digger's Feast"]],
  ["shop_gift_view", 2, ["Miner's Lunchbox"]],
] as const)("%s offers the products of a stage as soon as it is cleared", async (name, pages, unlocked) => {
  const page = await openPage(pages, name);
  const getOfferNames = () => {
    const cards = page.node.getComponentsInChildren(ProductCard).filter(({ node }) => node.active);
    return cards.map((card) => core.I18N.getCfgString(card.nameLabel.text));
  };
  const before = getOfferNames();
  await reach(220102101);
  expect(getOfferNames().filter((offer) => !before.includes(offer))).toEqual(unlocked);
});
