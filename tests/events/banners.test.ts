import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { type BannerRecord, regActivityListData } from "#scripts/commons/events/act_client_config";
import { BannerListData } from "#scripts/events/banner_list_data";
import { BannerListItemCommon } from "#scripts/events/banner_list_item_common";
import type { BannerListWindow } from "#scripts/events/banner_list_window";
import { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import { clock as device } from "../client_core/scripted_connections";
import { type OpenHall, openHall, recordEvents } from "../hall/open_hall";

/** `ARENA_ID` and the following constants are row IDs in the activity table. */
const ARENA_ID = 8;
const DRAWS_ID = 10;
const NEW_DRAWS_ID = 17;
const CALENDAR_ID = 26;
const ADVENTURER_ID = 23;
const SERVER_RACE_ID = 3;
const MINING_ID = 6;
const managers: Record<string, object | undefined> = {};

// The test's clock starts on the hour, when the game updates the list of events.
device.advance(2000);

let hall: OpenHall;
let openEventIds: number[];

function register(id: number, changes: Partial<BannerRecord> = {}) {
  const actType = ConfigLoad.ActivityConfigData.getOne(id)?.ActType as string;
  regActivityListData(actType, { show_cb: [(line: number) => openEventIds.includes(line)], ...changes });
}

const getIds = (tab: number) => BannerListData.getValidActivitys(tab).map(({ ID }) => ID);

async function openList(listType = 0) {
  const window = await hall.openWindow<BannerListWindow>("banner_list_window", { listType });
  await hall.waitUntil(
    () => window.list.itemInitCompleted && window.node.getComponentInChildren(BannerListItemCommon),
  );
  return window;
}

const getBanners = (window: BannerListWindow) =>
  window.list.cellItemList.map(
    (cell) => cell.getComponentInChildren(BannerListItemCommon) as BannerListItemCommon,
  );

beforeEach(async () => {
  hall = await openHall();
  // Disable the tutorial, which would catch the taps.
  SystemInfo.guideOpen = 0;
  openEventIds = [ARENA_ID, DRAWS_ID, NEW_DRAWS_ID, CALENDAR_ID];
  for (const { ID } of Object.values(ConfigLoad.ActivityConfigData.getAll())) register(ID);
  const find = bus.getModule.bind(bus) as (...args: unknown[]) => unknown;
  vi.spyOn(bus, "getModule").mockImplementation(
    ((name: string, ...rest: unknown[]) => managers[name] ?? find(name, ...rest)) as never,
  );
});

it("sorts the events into tabs, with one banner for the two rows of the adventurer event", () => {
  openEventIds = [ARENA_ID, DRAWS_ID, ADVENTURER_ID, ADVENTURER_ID + 1, SERVER_RACE_ID];
  expect(getIds(0)).toEqual([DRAWS_ID, ADVENTURER_ID]);
  expect(getIds(1)).toEqual([]);
  expect(getIds(2)).toEqual([SERVER_RACE_ID, ARENA_ID]);
  SystemInfo.unLockAll = true;
  const getVisibleTabs = () => [0, 1, 2].map((tab) => BannerListData.canShowTypeEntrance(tab));
  expect(getVisibleTabs()).toEqual([true, false, true]);
  SystemInfo.bannerlist = 0;
  expect(getVisibleTabs()).toEqual([false, false, false]);
});

it("adds the race of the new servers if the player takes part in it", async () => {
  managers.ServerChallengeData = { isOpen: () => true };
  Object.assign(hall.record.ProgressChampionMgr, { EventId: 1, Version: 2 });
  await hall.sync();
  expect(BannerListData.getValidActivitys(2).at(-1)).toMatchObject({
    ActType: "progressChampion",
    ActRound: 2,
  });
});

it("puts the calendar first while it has a badge, and last otherwise", () => {
  register(CALENDAR_ID, { red_dot_key: "ActivityPreview" });
  const getSortedIds = () =>
    BannerListData.getSoreList(BannerListData.getValidActivitys()).map(({ ID }) => ID);
  const badges = RedDotSystem.getInstance();
  badges.setRedDot("ActivityPreview", true);
  expect(getSortedIds()).toEqual([CALENDAR_ID, DRAWS_ID, NEW_DRAWS_ID]);
  badges.setRedDot("ActivityPreview", false);
  expect(getSortedIds()).toEqual([DRAWS_ID, NEW_DRAWS_ID, CALENDAR_ID]);
});

it("shows a banner with its badge and its time", async () => {
  const now = Math.floor(clock.now() / 1000);
  const time = ActTimeData.createWithTime("test_banner", {
    timeType: 3,
    startTs: now - 90,
    duration: 60,
    interval: 3600,
  });
  register(DRAWS_ID, { red_dot_key: "DrawHeroWeek", time_cb: [() => time], getDescFun: [() => "Soon!"] });
  register(NEW_DRAWS_ID, { red_dot_key_cb: [() => "DrawHeroWeek"] });
  const window = await openList();
  const readState = ({ descriptionLabel, time, timeText, gotoText, redpoint }: BannerListItemCommon) => [
    descriptionLabel.text,
    time.active && timeText.text,
    gotoText.text,
    redpoint.active,
  ];
  const texts = getBanners(window).map(readState);
  expect(texts[0]).toEqual(["Soon!", expect.stringMatching(/^00:59:[123]\d$/), "Off-Season", false]);
  expect(texts[1].slice(1)).toEqual([false, "Enter", false]);
  // Both events have the same badge.
  RedDotSystem.getInstance().setRedDot("DrawHeroWeekTask", true);
  await hall.play(1.1);
  expect(getBanners(window).map(({ redpoint }) => redpoint.active)).toEqual([true, true, false]);
});

it("opens an event if it is still running", async () => {
  const jumped = vi.fn();
  register(DRAWS_ID, { jump_cb: [jumped] });
  register(NEW_DRAWS_ID);
  openEventIds = [1, DRAWS_ID];
  register(1);
  const window = await openList();
  const requests = recordEvents(FrameEvent.VIEW_EVENT);
  const [welfare, draws] = getBanners(window);
  const enter = async (banner: BannerListItemCommon) => {
    hall.tap(banner.getGotoNode());
    await hall.play(0.4);
    return hall.takeRequests("Refresh_Activity_Data").map((request) => (request as { ActId?: number }).ActId);
  };
  expect(await enter(draws)).toEqual([DRAWS_ID]);
  expect(jumped.mock.calls[0][0].cfg.ID).toBe(DRAWS_ID);
  openEventIds = [DRAWS_ID];
  expect(await enter(welfare)).toEqual([1]);
  expect(requests.length).toBe(0);
  expect(window.isShow).toBe(true);
  openEventIds = [1, DRAWS_ID];
  await enter(welfare);
  expect(requests.map(([request]) => (request as { name: string }).name)).toContain("seven_welfare_window");
  expect(window.isShow).toBe(false);
});

it("provides the guide's target, and closes after the last event", async () => {
  // Screens only register targets while the tutorial is enabled.
  SystemInfo.guideOpen = 1;
  openEventIds = [ARENA_ID, SERVER_RACE_ID];
  const window = await openList(2);
  Notifier.trigger(GameEventType.GUIDE_AUTO_SCROLL, { name: "banner_list_window", id: ARENA_ID });
  const banner = getBanners(window).find((item) => item.getId() === ARENA_ID);
  expect(GuideTargetHandler.getTarget({ type: "activity", id: ARENA_ID })).toBe(banner?.getGotoNode());
  openEventIds.push(MINING_ID);
  Notifier.trigger(GameEventType.ACTIVITY_OPEN_STATE_UPDATE, "MineChampionships");
  expect(window.list.getCellDatalist()).toHaveLength(3);
  openEventIds = [];
  Notifier.trigger(FrameEvent.TIME_HOURLY);
  expect(window.isShow).toBe(false);
  await hall.play(0.5);
  ViewFactory.popWindow("banner_list_window", { listType: 2 });
  await hall.play(1);
  expect(ViewFactory.findView("banner_list_window")).toEqual([]);
});
