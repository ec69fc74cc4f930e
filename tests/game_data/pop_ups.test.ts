import { beforeEach, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { GameDataPopWinds as queue } from "#scripts/commons/hall/gamedata_pop_winds";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import { holdPopups, mustPopupWait, queuePopup } from "#scripts/global/windows/popup_queue";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { player, publishTables, resetPlayer } from "./feature_managers";

const reported = vi.spyOn(ClientMessageHandle, "sendTcp").mockReturnValue();
vi.spyOn(GameDataPlayer, "getGamePlayer").mockImplementation(() => player);
const login = { isContentServer: true };
core.setModule("LoginManager", login);
const time = installFakeClock();
let shownPopups: string[];
let requestedPopups: string[];
/** Popups that turn out to have nothing to show any more. */
let outdatedPopups: string[];
let isTeaching: boolean;
let rows: TableRow<"PopqueueConfigData">[];

const offerPopup = (type: string) =>
  Notifier.trigger(GameEventType.POP_WINDOW_COLLECT, {
    type,
    show: requestedPopups.includes(type),
    popCallback() {
      if (outdatedPopups.includes(type)) return false;
      shownPopups.push(type);
      ViewManager.windows = [{} as never];
      return true;
    },
  });

const offerAll = () => {
  for (const { name } of rows.toReversed()) offerPopup(name);
};
Notifier.listen(GameEventType.POP_WINDOW_START, offerAll);

beforeEach(() => {
  resetPlayer();
  publishTables();
  rows = Object.values(ConfigLoad.PopqueueConfigData.getAll()).sort((a, b) => a.priorityID - b.priorityID);
  Object.assign(providers, { isTeaching: () => isTeaching, isAtGuideStep: () => false });
  isTeaching = false;
  shownPopups = [];
  requestedPopups = ["FreeADsWeek", "idle_reward", "battlepass"];
  outdatedPopups = [];
  SystemInfo.popType = 2;
  reported.mockClear();
  ViewManager.windows = [];
  Object.assign(queue, { stage: 0, offers: new Map() });
  // Wait until the queue has noticed that the popup of the last test is closed.
  advanceTime(1);
});

function advanceTime(seconds: number) {
  for (let tenths = Math.round(seconds * 10); tenths > 0; tenths--) {
    time.advance(100);
    scheduler.step(0.1);
  }
}

function closeWindow(isLast = true, name = "") {
  ViewManager.windows = isLast ? [] : [{} as never];
  Notifier.trigger(GameEventType.WINDOW_CLOSE, { window: { node: { name } }, hide: true } as never);
  advanceTime(0.3);
}

it("shows all requested popups one after another in table order, and reports each", () => {
  const names = rows.map(({ name }) => name);
  requestedPopups = names;
  queue.startCollectWindow();
  expect(shownPopups).toEqual(["7days_login"]);
  closeWindow(false);
  expect(shownPopups, "the queue waits for the next window").toHaveLength(1);
  for (const _ of names) closeWindow();
  expect(shownPopups).toEqual(names);
  expect(reported.mock.calls.map(([message, fields]) => [message, fields])).toEqual(
    rows.map(({ ID }) => [ClientProtocols.PopQueueSetMap, { Type: 1, QueueId: ID }]),
  );
});

it("pauses after the idle reward until another window closes", () => {
  queue.startCollectWindow();
  closeWindow();
  expect(shownPopups).toEqual(["FreeADsWeek", "idle_reward"]);
  closeWindow(true, "idle_reward_window");
  expect(shownPopups).toHaveLength(2);
  closeWindow();
  expect(shownPopups).toEqual(["FreeADsWeek", "idle_reward", "battlepass"]);
});

it("continues after a boss fight, unless the player has opened a window in the meantime", () => {
  queue.startCollectWindow();
  holdPopups("boss", 10);
  closeWindow();
  ViewManager.windows = [{} as never];
  holdPopups("boss", 0);
  advanceTime(1);
  expect(shownPopups).toEqual(["FreeADsWeek"]);
  holdPopups("boss", 10);
  closeWindow();
  expect(shownPopups).toHaveLength(1);
  holdPopups("boss", 0);
  advanceTime(1);
  expect(shownPopups).toEqual(["FreeADsWeek", "idle_reward"]);
});

it("shows what a popup has led to before the next popup", () => {
  queue.startCollectWindow();
  holdPopups("result", 0.1);
  queuePopup("news", () => {
    shownPopups.push("boxes");
    ViewManager.windows = [{} as never];
  });
  closeWindow();
  advanceTime(1);
  expect(shownPopups).toEqual(["FreeADsWeek", "boxes"]);
  closeWindow();
  expect(shownPopups).toEqual(["FreeADsWeek", "boxes", "idle_reward"]);
});

it("skips a popup that has nothing to show any more, without marking it as shown", () => {
  outdatedPopups = ["FreeADsWeek"];
  queue.startCollectWindow();
  expect(shownPopups).toEqual(["idle_reward"]);
  expect(reported).toHaveBeenCalledOnce();
});

it("skips popups that were shown today, except those that may be repeated", () => {
  requestedPopups.push("blessing");
  for (const { ID } of rows) player.CycleManager.add(`1_${ID}`, { CurrValue: 1 } as never);
  queue.startCollectWindow();
  for (const _ of rows) closeWindow();
  expect(shownPopups).toEqual(["idle_reward", "blessing"]);
});

it.each(["result", "fight", "boss"] as const)("waits until a %s is over", (reason) => {
  holdPopups(reason, 10);
  queue.startCollectWindow();
  advanceTime(1);
  expect(shownPopups).toEqual([]);
  holdPopups(reason, 0);
  advanceTime(1);
  expect(shownPopups).toEqual(["FreeADsWeek"]);
});

it("waits until a lesson is over, but not for windows", () => {
  isTeaching = true;
  ViewManager.windows = [{} as never];
  queue.startCollectWindow();
  advanceTime(1);
  expect(shownPopups).toEqual([]);
  isTeaching = false;
  advanceTime(1);
  expect(shownPopups).toEqual(["FreeADsWeek"]);
});

it.each([1, 2])("doesn't delay lessons if there is nothing to show (type %i)", (type) => {
  SystemInfo.popType = type;
  requestedPopups = [];
  ViewManager.windows = [{} as never];
  queue.startCollectWindow();
  expect(mustPopupWait("lesson")).toBe(false);
});

it("no longer delays a lesson in the window below once the popup is closed", () => {
  const lesson = [{} as never];
  ViewManager.windows = lesson;
  queue.startCollectWindow();
  advanceTime(1);
  expect(mustPopupWait("lesson")).toBe(true);
  ViewManager.windows = lesson;
  advanceTime(0.3);
  expect(mustPopupWait("lesson")).toBe(false);
});

it("shows a single popup if configured, and opens the sign-in calendar late rather than never", () => {
  SystemInfo.popType = 1;
  queue.startCollectWindow();
  closeWindow();
  expect(shownPopups).toEqual(["FreeADsWeek"]);
  requestedPopups.push("7days_login");
  for (const type of ["battlepass", "7days_login"]) offerPopup(type);
  expect(shownPopups).toEqual(["FreeADsWeek", "7days_login"]);
});

it("starts again every day, as soon as the popup of the day before is closed", () => {
  for (let day = 0; day < 2; day++) {
    time.shiftWallClock(ServerTime.getTomorrowZeroTime().msec - ServerTime.getServerTimeMS());
    Notifier.trigger(FrameEvent.TIME_ZERO);
  }
  advanceTime(1);
  expect(shownPopups).toEqual(["FreeADsWeek"]);
  closeWindow();
  expect(shownPopups).toEqual(["FreeADsWeek", "FreeADsWeek"]);
  closeWindow();
  closeWindow(true, "idle_reward_window");
  advanceTime(1);
  expect(shownPopups.slice(2), "idle rewards are offered on the new day as well").toEqual(["idle_reward"]);
});

it("starts after the next login if the player was away at midnight", () => {
  time.shiftWallClock(8 * TIME_ONE_HOUR_MSEC);
  Notifier.trigger(FrameEvent.TIME_ZERO);
  advanceTime(1);
  expect(shownPopups, "the lost connection has not been noticed yet").toEqual([]);
  login.isContentServer = false;
  Notifier.trigger(FrameEvent.HEAD_BEAT, {});
  advanceTime(1);
  expect(shownPopups).toEqual([]);
  login.isContentServer = true;
  Notifier.trigger(GameEventType.ON_GAME_LOGINED);
  advanceTime(1);
  expect(shownPopups).toEqual(["FreeADsWeek"]);
});

it("waits until all features have offered their popups on a new day, even if an old popup was still due", () => {
  holdPopups("boss", 10);
  queue.startCollectWindow();
  queue.startCollecting();
  const [last, ...others] = rows.map(({ name }) => name);
  for (const name of others) offerPopup(name);
  holdPopups("boss", 0);
  advanceTime(1);
  expect(shownPopups).toEqual([]);
  offerPopup(last);
  closeWindow();
  expect(shownPopups).toEqual(["FreeADsWeek", "idle_reward"]);
});

it("delays questions until no window is open and no result is due, whatever the device's clock says", () => {
  const question = vi.fn();
  ViewManager.windows = [{} as never];
  queuePopup("question", question);
  ViewManager.windows = [];
  holdPopups("result", 2);
  time.shiftWallClock(-TIME_ONE_HOUR_MSEC);
  advanceTime(1.8);
  expect(question).not.toHaveBeenCalled();
  advanceTime(1);
  expect(question).toHaveBeenCalledOnce();
});

it("a popup that fails doesn't hold up the next one", () => {
  const errors = vi.spyOn(console, "error").mockReturnValue();
  isTeaching = true;
  const next = vi.fn();
  queuePopup("greeting", () => {
    throw new Error("broken greeting");
  });
  queuePopup("question", next);
  isTeaching = false;
  advanceTime(2);
  expect(errors).toHaveBeenCalledTimes(1);
  expect(next).toHaveBeenCalledTimes(1);
  errors.mockRestore();
});
