import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { HallScene } from "#scripts/hall/hall_scene";
import type { ShopVipView } from "#scripts/offers/vip/shop_vip_view";
import type { ShopVipWindow } from "#scripts/offers/vip/shop_vip_window";
import { getOrCreateStack } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { setMainProgress } from "../gear/game_with_gear";
import { VIP_EXPERIENCE_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, resetGame, startServices } from "../support/real_services";

let game: OpenGame;
let services: ReturnType<typeof startServices>;
let hall: HallScene;
let player: Player;

beforeAll(async () => {
  game = await openGame();
  services = startServices();
  services.signIn();
  SystemInfo.unLockAll = true;
  hall = await enterHall(game);
  player = services.players.get(1001) as Player;
  setMainProgress(player.record, 220103056, 51010040);
}, 60_000);

beforeEach(async () => {
  await resetGame(game);
  // Make the daily gift available again.
  player.record.CycleManager.clear();
});

async function setItemCount(item: number, count: number) {
  getOrCreateStack(player.record, item).Count = count;
  services.service.deliver();
  await game.play(0.5);
  ViewFactory.closeWindow("vip_level_up_window");
}

const isGray = (node: Node) => node.getComponent<Sprite>("Sprite")?.gray === true;
const getText = (label: Label) => core.I18N.getCfgString(label.text);
const getGrantRows = (screen: ShopVipView | ShopVipWindow) =>
  screen.grants.children.filter(({ active }) => active);

it("shows the requested level in the shop", async () => {
  await setItemCount(VIP_EXPERIENCE_ID, 3000);
  UserInfo.showTokenPay = false;
  Jump.to(JumpTarget.ShopVip, "5");
  const page = await game.waitUntil(() => hall.node.getComponentInChildren<ShopVipView>("shop_vip_view"));
  await game.play(0.5);
  expect(page.curLevel).toBe(3);
  expect(page.showLevel).toBe(5);
  expect(page.lockedMark.active).toBe(true);
  expect(isGray(page.buyButton)).toBe(true);
  expect(getGrantRows(page)).toHaveLength(4);
  // Today's gift is on the page of the player's own level.
  expect(isGray(page.dailyButton)).toBe(true);
  expect(page.dailyBadge.active).toBe(false);
  page.onClickLeft();
  page.onClickLeft();
  expect(page.showLevel).toBe(3);
  expect(isGray(page.dailyButton)).toBe(false);
  expect(page.dailyBadge.active).toBe(true);
  page.openData(0);
  expect(page.showLevel).toBe(1);
  expect(page.leftArrow.active).toBe(false);
  expect(page.rightArrow.active).toBe(true);
  const jump = vi.spyOn(Jump, "to").mockReturnValue();
  page.onClickAddExp();
  expect(jump).toHaveBeenCalledWith("ShopView", { pages: 2 });
});

it("sells a level's pack until it is sold out, and gives the daily gift once", async () => {
  await setItemCount(VIP_EXPERIENCE_ID, 3000);
  await setItemCount(GEM_ID, 10_000);
  const window = await game.openWindow<ShopVipWindow>("shop_vip_window");
  window.showPage(1);
  for (let i = 0; i < 3; i++) {
    expect(window.buyContent.active).toBe(true);
    expect(isGray(window.buyButton)).toBe(false);
    window.onClickLimit();
    await game.play(0.5);
  }
  expect(window.soldOut.active).toBe(true);
  expect(isGray(window.buyButton)).toBe(true);
  expect(player.record.BagManager.get(GEM_ID)?.Count).toBe(8500);
  window.showPage(3);
  window.onClickDailyGift();
  await game.play(0.5);
  expect(isGray(window.dailyButton)).toBe(true);
  expect(getText(window.dailyText)).toEqual(expect.stringMatching(/^\d\d:/));
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  window.onClickDailyGift();
  window.onClickDailyExp();
  await game.play(0.5);
  window.onClickDailyExp();
  expect(tip.mock.calls).toEqual([["i18n_210"], ["i18n_13188(150)"]]);
  const jump = vi.spyOn(Jump, "to").mockReturnValue();
  window.onClickAddExp();
  await game.play(0.5);
  expect(jump).toHaveBeenCalledWith("ShopView", { pages: 1 });
  expect(ViewFactory.findView("shop_vip_window")).toEqual([]);
});

it("stays on its page if the player reaches a new level while it is open", async () => {
  await setItemCount(VIP_EXPERIENCE_ID, 450);
  const window = await game.openWindow<ShopVipWindow>("shop_vip_window");
  await setItemCount(VIP_EXPERIENCE_ID, 550);
  expect(getText(window.currentLevelText)).toBe("VIP 2");
  expect(window.expText.text).toBe("550/2500");
  expect(window.showLevel).toBe(1);
  window.close();
  await game.play(0.5);
});

it("has a full bar on the highest level, and shows its limit on the lower pages", async () => {
  await setItemCount(VIP_EXPERIENCE_ID, 12_000_000);
  const window = await game.openWindow<ShopVipWindow>("shop_vip_window");
  expect(window.progress.progress).toBe(1);
  expect(window.expText.text).toBe("12000000/MAX");
  expect(window.rightArrow.active).toBe(false);
  window.onClickLeft();
  expect(window.expText.text).toBe("12000000/9999999");
});
