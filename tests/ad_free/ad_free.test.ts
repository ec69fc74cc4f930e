import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { PopUpOffer } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import type { FlyBoxADWindow } from "#scripts/offers/ad_free/fly_box_ad_window";
import type { FreeAdWeekWindow } from "#scripts/offers/ad_free/free_ad_week_window";
import type { FreeAdWindow } from "#scripts/offers/ad_free/free_ad_window";
import { FreeADsWeekData } from "#scripts/offers/ad_free/free_ads_week_data";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame } from "../support/real_services";

const GEM_CHEST_ID = 101;

let game: OpenGame;
let play: Play;
let icon: Node;

beforeAll(async () => {
  game = await openGame();
  Object.assign(SystemInfo, { freedReceive: false, guideOpen: 0 });
  play = await playUnlockedGame(game);
  icon = play.hall.mainView?.node.find("top.:wid.free_ad") as Node;
}, 60_000);

beforeEach(() => {
  vi.restoreAllMocks();
  SystemInfo.freeADsWeekOpen = 0;
  ButtonEventInterface.isFreeAdWeekOpen = false;
});

it("offers the ad-free card to players who have watched an ad, until they own it", async () => {
  expect(icon.active).toBe(false);
  expect(ButtonEventInterface.bActivitedFreeAD()).toBe(false);
  vi.spyOn(core.RewardedAdManager, "show").mockImplementation(({ success }) => success?.());
  await play.change(() => {
    Object.assign(play.player.record.FlyBoxMgr, { ID: GEM_CHEST_ID, BoxExpireTime: clock.now() + 60_000 });
  });
  const row = ConfigLoad.FlyBoxConfigData.getOne(GEM_CHEST_ID);
  const window = await game.openWindow<FlyBoxADWindow>("fly_box_ad_window" as never, row);
  expect(window.count.text).toBe("400");
  expect(window.video.active).toBe(true);
  game.tap(window.node.find("window.ad:but") as Node);
  await game.waitUntil(() => !ViewFactory.findView("fly_box_ad_window").length);
  expect(play.player.record.BlessMgr.Vip.Count).toBe(1);

  const { cards } = await game.findWindow<FreeAdWindow>("free_ad_window" as never);
  expect([icon.active, ...cards.map(({ priceLabel }) => priceLabel.text)]).toEqual([true, "$4.99", "$9.99"]);
  closeAllWindows();
  // The purchase window is closed before the store reports the purchase.
  const blessings = play.hall.mainView?.node.find("top.:wid.auto_blessing") as Node;
  const credit = createCreditPurchase(play.services.service);
  const icons = [];
  for (const product of ["H5_P20551_AD30", "H5_P20551_AutoBless_30"]) {
    credit({ userId: play.player.id, product, extraProduct: "" });
    await game.play(0.5);
    icons.push([icon.active, blessings.active]);
  }
  expect(icons).toEqual([
    [false, true],
    [false, false],
  ]);
  expect(ButtonEventInterface.bActivitedFreeAD()).toBe(true);
});

it("grants rewards without ads for a week, and shows a message about it", async () => {
  SystemInfo.freeADsWeekOpen = 1;
  expect(FreeADsWeekData.isOpen(), "the week is over").toBe(false);
  vi.spyOn(FreeADsWeekData, "isTimeOpen").mockReturnValue(true);
  expect(FreeADsWeekData.isOpen()).toBe(true);
  expect(ButtonEventInterface.isFreeAdWeekOpen).toBe(true);
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  for (const placement of [172, 11, 11]) FreeADsWeekData.showTip(placement);
  expect(tip.mock.calls).toEqual([["i18n_13594"]]);

  const offers: PopUpOffer[] = [];
  vi.spyOn(FreeADsWeekData, "isPopWind").mockReturnValue(true);
  Notifier.listen(GameEventType.POP_WINDOW_COLLECT, (offer) => void offers.push(offer), offers);
  FreeADsWeekData.collectWindow();
  Notifier.ignoreScope(offers);
  expect(offers.map(({ show }) => show)).toEqual([true]);
  offers[0].popCallback();

  const popup = await game.findWindow<FreeAdWeekWindow>("free_ad_week_window");
  await game.waitUntil(() => popup.isFinish);
  game.tap(popup.node.find("window.text") as Node);
  await game.waitUntil(() => !ViewFactory.findView("free_ad_week_window").length);
});
