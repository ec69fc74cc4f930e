import { beforeEach, expect, it, type MockInstance, vi } from "vitest";
import { component, findComponentClass } from "#engine/component";
import type { Toggle } from "#engine/widgets/toggle";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import GameView from "#scripts/client_core/screens/game_view";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRankList } from "#scripts/commons/ranks/gamedata_rank_list";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameDataMain } from "#scripts/game_data/gamedata_main";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { HallMenuWindow } from "#scripts/hall/hall_menu_window";
import { type OpenHall, openHall, recordEvents } from "./open_hall";

const toggles = ["toggle_personal", "toggle_partner", "toggle_dungeon", "toggle_homeland", "toggle_pub"];
const pages = ["personal_view", "territory_mine_view", "dungeon_view", "guild_main_view", "shop_view"];
const [PERSONAL, TERRITORY, DUNGEON, GUILD, SHOP] = pages.keys();

let hall: OpenHall;
let shows: MockInstance;
let hides: MockInstance;

/** Other features provide the pages, so these tests use empty classes instead. */
beforeEach(async () => {
  hall = await openHall();
  // Disable the guide, which would greet the new player and catch the taps.
  SystemInfo.guideOpen = 0;
  for (const page of pages) if (!findComponentClass(page)) component(page)(class extends GameView {});
  shows = vi.spyOn(GameViewFactory, "showView").mockReturnValue();
  hides = vi.spyOn(GameViewFactory, "hideView").mockReturnValue();
  mockLockedTab();
});

/**
 * Unlocks all tabs except the one with this key. The window that asks players to rate the game stays locked.
 */
function mockLockedTab(tabKey = "") {
  vi.spyOn(SystemLock, "isUnlock").mockImplementation((key) => !["Mark", tabKey].includes(key));
}

const tapTab = (tab: number) => hall.tapPath(`node_bottom.toggleContainer.${toggles[tab]}`);
const getTabNode = (tab: number) => hall.find(`node_bottom.toggleContainer.${toggles[tab]}`);
const getCheckedStates = () =>
  toggles.map((_, tab) => getTabNode(tab).getComponent<Toggle>("Toggle")?.isChecked ?? false);
const markOnly = (tab?: number) => toggles.map((_, at) => at === tab);

async function select(tab: number, options?: object) {
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, tab, options);
  await hall.play(0.1);
}

it("opens the page of a tab, and closes it with a second tap", async () => {
  const changes = recordEvents(GameEventType.HALL_BOTTOM_CHANGE);
  await tapTab(PERSONAL);
  expect(hall.scene.bottomBar.getSelectView()).toBe("personal_view");
  expect(getCheckedStates()).toEqual(markOnly(PERSONAL));
  await tapTab(DUNGEON);
  expect(getTabNode(DUNGEON).width).toBe(184);
  expect(getTabNode(GUILD).width).toBe(136);
  await tapTab(DUNGEON);
  expect(getTabNode(DUNGEON).width).toBe(144);
  expect(getTabNode(GUILD).width).toBe(144);
  expect(hall.scene.bottomBar.getSelectView()).toBe("");
  expect(getCheckedStates()).toEqual(markOnly());
  expect(changes).toEqual([[PERSONAL], [DUNGEON], [-1]]);
  expect(hides.mock.calls).toContainEqual(["dungeon_view"]);
});

it("says why a tab is locked, and leaves its toggle unchanged", async () => {
  mockLockedTab("TerritoryIcon");
  const tips = vi.spyOn(GF, "showTip").mockReturnValue();
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  expect(toggles.map((_, tab) => getTabNode(tab).getChildByName("lock")?.active)).toEqual(
    markOnly(TERRITORY),
  );
  expect(getTabNode(TERRITORY).getChildByName("redpoint")?.opacity, "no badge on a locked tab").toBe(0);
  await tapTab(TERRITORY);
  await select(TERRITORY, { jumpData: 1 });
  expect(tips.mock.calls).toEqual([["i18n_4273"], ["i18n_4273"]]);
  expect(shows.mock.calls).toEqual([]);
  expect(getCheckedStates()).toEqual(markOnly());
  // The data of the previous jump isn't used again.
  mockLockedTab();
  await tapTab(TERRITORY);
  expect(shows.mock.calls).toEqual([["territory_mine_view", undefined]]);
});

it("opens a tab on request, with the data and the event for its page", async () => {
  const events = recordEvents(GameEventType.SHOP_JUMP_DATA);
  const readyEvents = recordEvents("SHELF_READY");
  const options = { checkIndex: true, jumpData: { pages: 1 }, event: "SHELF_READY", eventParam: 5 };
  await select(SHOP, options);
  expect(shows.mock.calls).toEqual([["shop_view", options]]);
  expect(readyEvents).toEqual([[5]]);
  expect(events).toEqual([]);
  expect(getCheckedStates()).toEqual(markOnly(SHOP));
  await select(SHOP, options);
  expect(shows).toHaveBeenCalledTimes(1);
  expect(events).toEqual([[options]]);
});

it("closes a tab whose page failed to load", async () => {
  await tapTab(DUNGEON);
  Notifier.trigger(UIEvents.VIEW_LOAD_FAILED, "shop_view");
  expect(getCheckedStates()).toEqual(markOnly(DUNGEON));
  Notifier.trigger(UIEvents.VIEW_LOAD_FAILED, "dungeon_view");
  expect(hall.scene.bottomBar.getSelectView()).toBe("");
  expect(getCheckedStates()).toEqual(markOnly());
});

it("closes a tab on request only if it is open", async () => {
  await tapTab(GUILD);
  await select(PERSONAL, { close: true });
  await select(SHOP, { close: true, checkClose: true });
  expect(shows).toHaveBeenCalledTimes(1);
  expect(hides.mock.calls).toEqual([]);
  expect(getCheckedStates()).toEqual(markOnly(GUILD));
  const closed = recordEvents("GUILD_LEFT");
  await select(GUILD, { close: true, event: "GUILD_LEFT", eventParam: 5 });
  await select(GUILD, { close: true, event: "GUILD_LEFT", eventParam: 6 });
  expect(shows).toHaveBeenCalledTimes(1);
  expect(getCheckedStates()).toEqual(markOnly());
  expect(hides.mock.calls).toContainEqual(["guild_main_view"]);
  expect(closed).toEqual([[5]]);
});

it("closes a page when the hero changes, and shows it again after a fight", async () => {
  await tapTab(PERSONAL);
  Notifier.trigger(GameEventType.GAME_DATA_ROLE_BATTLE, 1);
  expect(getCheckedStates()).toEqual(markOnly());
  for (const tab of [DUNGEON, GUILD]) {
    await tapTab(tab);
    Notifier.trigger(FightEventType.FIGHT_PLAY_DATA_END, 2);
  }
  expect(shows.mock.calls.map(([page]) => page)).toEqual([
    "personal_view",
    "dungeon_view",
    "dungeon_view",
    "guild_main_view",
    "guild_main_view",
  ]);
  expect(getCheckedStates()).toEqual(markOnly(GUILD));
});

it("opens the menu with a tap on the avatar, except in a fight that can't be left", async () => {
  const tips = vi.spyOn(GF, "showTip").mockReturnValue();
  GameDataMain.challengeInstanceId = SystemInfo.mainForbidJumpFightTypes[0];
  await hall.tapPath("node_top.head.btn");
  expect(tips.mock.calls).toEqual([["i18n_13688"]]);
  expect(hall.scene.windowRoot.children.length).toBe(0);
  GameDataMain.challengeInstanceId = 0;
  await hall.tapPath("node_top.head.btn");
  const menu = await hall.findWindow("hall_menu_window");
  const { ranking } = menu as HallMenuWindow;
  const canShow = vi.spyOn(GameDataRankList, "canShow");
  const showsRanks = [false, true].map((isUnlocked) => {
    canShow.mockReturnValue(isUnlocked);
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
    return ranking.active;
  });
  expect(showsRanks, "the rankings appear when unlocked").toEqual([false, true]);
  hall.tap(menu.node.find("windowNode.content.menu.close") as never);
  await hall.play(0.5);
  expect(menu.node.activeInHierarchy).toBe(false);
});
