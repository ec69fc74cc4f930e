import { beforeEach, expect, it } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { ShopView } from "#scripts/shop/shop_view";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame } from "../support/real_services";

let game: OpenGame;
beforeEach(async () => {
  game = await openGame();
}, 60_000);

it.each([
  { what: "offers packs in the hall, in greetings and in the shop", showShop: 1, tab: 2 },
  { what: "offers nothing but the draws while the host keeps the shop closed", showShop: 0, tab: 0 },
])("$what", async ({ showShop, tab }) => {
  SystemInfo.showShop = showShop;
  const { hall } = await playUnlockedGame(game);
  const isOffered = Boolean(showShop);
  const greetings = new Map<string, boolean>();
  Notifier.listen(GameEventType.POP_WINDOW_COLLECT, ({ type, show }) => greetings.set(type, show), greetings);
  Notifier.trigger(GameEventType.POP_WINDOW_START);
  Notifier.ignoreScope(greetings);
  expect(greetings.get("firstrecharge")).toBe(isOffered);
  expect(greetings.get("battlepass")).toBe(isOffered);
  expect(hall.node.getComponentInChildren("FirstRechargeEntrance")?.node.active).toBe(isOffered);

  // The free gems are on a page that the closed shop hides.
  const badges = RedDotSystem.getInstance();
  badges.setRedDot(RedDotKey.Draw, false);
  badges.setRedDot(RedDotKey.FreeDiamond, true);
  const button = hall.bottomBar.toggles[Const.BOTTOM_TOGGLE.SHOP].node;
  expect(button.getChildByName("redpoint")?.active).toBe(isOffered);

  Jump.to(JumpTarget.ShopView, { pages: 2 });
  await game.play(1);
  const shop = hall.node.getComponentInChildren<ShopView>("shop_view");
  expect(shop?.tabs.getTabIdx()).toBe(tab);
});
