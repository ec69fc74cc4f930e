import { beforeEach, expect, it, vi } from "vitest";
import { fakeClock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { GameDataPopWinds as queue } from "#scripts/commons/hall/gamedata_pop_winds";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { answers } from "#scripts/global/facts/answers";
import { GameEventType } from "#scripts/global/facts/game_event";
import { inTurn, isGreeting, reserve } from "#scripts/global/windows/turns";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { newPlayer, player, publishTables, setManager } from "./feature_managers";

const reported = vi.spyOn(messageManager, "request").mockReturnValue(undefined as never);
vi.spyOn(GameDataPlayer, "getGamePlayer").mockImplementation(() => player);
const time = fakeClock();
let shown: string[];
let wanting: string[];
let isTaught: boolean;
let offerDay: string | undefined;

const offer = (type: string) =>
  Notifier.trigger(GameEventType.POP_WINDOW_COLLECT, {
    type,
    show: wanting.includes(type),
    popCallback() {
      shown.push(type);
      ViewManager.windows = [{} as never];
    },
  });

const offerAll = () => {
  for (const { name } of Object.values(ConfigLoad.PopqueueConfigData.getAll()).toReversed()) offer(name);
};
Notifier.listen(GameEventType.POP_WINDOW_START, offerAll);

beforeEach(() => {
  newPlayer();
  publishTables();
  Object.assign(answers, { isTeaching: () => isTaught, isAtGuideStep: () => false });
  setManager("BattlePassData", { getOfferDay: () => offerDay });
  isTaught = false;
  offerDay = "2";
  shown = [];
  wanting = ["FreeADsWeek", "idle_reward", "battlepass"];
  SystemInfo.popType = 2;
  reported.mockClear();
  ViewManager.windows = [];
  openPage();
});

/** Each page has a queue of its own. */
const openPage = () => Object.assign(queue, { stage: 0, offers: new Map(), brought: new Set() });

function pass(seconds: number) {
  for (let tenths = Math.round(seconds * 10); tenths > 0; tenths--) {
    time.advance(100);
    scheduler.step(0.1);
  }
}

function closeWindow(isLast = true) {
  ViewManager.windows = isLast ? [] : [{} as never];
  pass(1);
}

it("shows what was earned and one offer, one after another, and reports each", () => {
  queue.startCollectWindow();
  expect(shown).toEqual(["idle_reward"]);
  closeWindow(false);
  expect([shown.length, isGreeting()]).toEqual([1, true]);
  closeWindow();
  expect([shown.length, isGreeting()], "the next one is on its way").toEqual([2, true]);
  closeWindow();
  closeWindow();
  expect([shown, isGreeting()]).toEqual([["idle_reward", "FreeADsWeek"], false]);
  expect(reported.mock.calls.map(([message, fields]) => [message, fields])).toEqual(
    [501, 502].map((QueueId) => [ClientProtocols.PopQueueSetMap, { Type: 1, QueueId }]),
  );
});

it("lets what is free come before any price, and names one on some days only", () => {
  const first = (...types: string[]) => {
    shown = [];
    wanting = types;
    openPage();
    queue.startCollectWindow();
    closeWindow();
    return shown;
  };
  const prices = ["battlepass", "popgift", "firstrecharge"];
  expect(first(...prices, "blessing", "guildwar")).toEqual(["guildwar"]);
  expect(first(...prices, "blessing")).toEqual(["blessing"]);
  expect(first(...prices)).toEqual(["battlepass"]);
  offerDay = undefined;
  expect(first(...prices)).toEqual([]);
});

it.each(["result", "boss"] as const)("an offer waits until a %s is over", (reason) => {
  queue.startCollectWindow();
  reserve(reason, 10);
  closeWindow();
  expect(shown).toEqual(["idle_reward"]);
  reserve(reason, 0);
  pass(1.5);
  expect(shown).toEqual(["idle_reward", "FreeADsWeek"]);
});

it("hands over one present a login; the others wait on their buttons", () => {
  wanting = ["SevenDaysLogin", "7days_login", "battlepass"];
  queue.startCollectWindow();
  for (let window = 0; window < 3; window++) closeWindow();
  expect(shown).toEqual(["7days_login", "battlepass"]);
});

it("leaves out what was shown today, but for what may come again", () => {
  for (const id of [502, 501]) player.CycleManager.add(`1_${id}`, { CurrValue: 1 } as never);
  queue.startCollectWindow();
  expect(shown).toEqual(["idle_reward"]);
});

it("shows a single window where it is told to", () => {
  SystemInfo.popType = 1;
  wanting = ["battlepass", "idle_reward"];
  queue.startCollectWindow();
  closeWindow();
  expect(shown).toEqual(["idle_reward"]);
});

it("opens the sign-in calendar late rather than never", () => {
  SystemInfo.popType = 1;
  wanting.push("7days_login");
  queue.startCollectWindow();
  offer("7days_login");
  expect(shown).toEqual(["idle_reward", "7days_login"]);
});

it("names one price a visit, be it at the door or during play, and also after midnight", () => {
  const inPlay = vi.fn();
  wanting = ["battlepass"];
  queue.startCollectWindow();
  closeWindow();
  queue.offerInPlay(inPlay);
  expect([shown, inPlay.mock.calls.length]).toEqual([["battlepass"], 0]);
  wanting = ["battlepass", "blessing", "7days_login"];
  Notifier.trigger(FrameEvent.TIME_ZERO);
  for (let window = 0; window < 2; window++) closeWindow();
  expect(shown, "a new day has a present and something free").toEqual([
    "battlepass",
    "7days_login",
    "blessing",
  ]);
  closeWindow();
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  queue.offerInPlay(inPlay);
  expect(inPlay, "the line has broken").not.toHaveBeenCalled();
  openPage();
  queue.offerInPlay(inPlay);
  queue.offerInPlay(inPlay);
  expect(inPlay).toHaveBeenCalledTimes(1);
});

it("lets the lesson come between what was earned and the offer", () => {
  const taught = vi.fn(() =>
    inTurn("lesson", () => {
      isTaught = true;
    }),
  );
  Notifier.listen(GameEventType.GUIDE_TRY_START, taught, taught);
  queue.startCollectWindow();
  closeWindow();
  expect([shown, taught.mock.calls.length, isTaught]).toEqual([["idle_reward"], 1, true]);
  isTaught = false;
  const opening = vi.spyOn(ViewFactory, "isMoving", "get").mockReturnValue(true);
  pass(1);
  expect(shown, "the window that the lesson ends in is on its way").toEqual(["idle_reward"]);
  opening.mockRestore();
  pass(1);
  expect(shown).toEqual(["idle_reward", "FreeADsWeek"]);
  Notifier.ignore(GameEventType.GUIDE_TRY_START, taught, taught);
});

it("keeps questions until no window is open and no result is due, whatever the device's clock says", () => {
  const question = vi.fn();
  ViewManager.windows = [{} as never];
  inTurn("question", question);
  ViewManager.windows = [];
  reserve("result", 2);
  time.shiftWall(-TIME_ONE_HOUR_MSEC);
  pass(1.8);
  expect(question).not.toHaveBeenCalled();
  pass(1);
  expect(question).toHaveBeenCalledOnce();
});

it("a greeting that fails holds up neither the next one nor the fight", () => {
  const errors = vi.spyOn(console, "error").mockReturnValue();
  ViewManager.windows = [{} as never];
  const next = vi.fn();
  inTurn("greeting", () => {
    throw new Error("broken greeting");
  });
  inTurn("question", next);
  ViewManager.windows = [];
  pass(2);
  expect([errors.mock.calls.length, next.mock.calls.length, isGreeting()]).toEqual([1, 1, false]);
  errors.mockRestore();
});
