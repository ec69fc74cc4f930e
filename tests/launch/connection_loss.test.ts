import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { hostEvents } from "#engine/host";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Launcher } from "#scripts/launch/launcher";
import { LoginManager } from "#scripts/launch/login_manager";
import { stopServerNotices } from "#scripts/launch/stop_server_notices";
import {
  connect,
  enterGame,
  getConnection,
  hostCalls,
  messageBoxes,
  notices,
  pass,
  playWithHeartBeats,
  pressButton,
  respond,
  signIn,
  signOut,
  sockets,
  takeRequests,
  windows,
} from "./game_server";

beforeEach(signIn);
afterEach(signOut);

const getLoadingTexts = () => windows.filter(([name]) => name === "loading_window").map(([, param]) => param);

/**
 * Accepts new connections, and confirms message boxes. Returns whether the player gets back into the game
 * within 30 seconds.
 */
function canReconnect() {
  for (let second = 0; second < 30 && !LoginManager.completed; second++) {
    if (core.TCP.connectStatus === core.TCP.CONNECT_STATUS_OPENING) {
      getConnection().open();
      respond("Login", { Code: 0 });
    } else if (messageBoxes.length > 0) pressButton("confirm");
    pass(1);
  }
  return LoginManager.isContentServer;
}

describe("a lost connection", () => {
  const open = () => LoginManager.contentTCP();
  const fail = () => getConnection().fail();
  const end = () => getConnection().end();
  const wait = (seconds: number) => () => pass(seconds);
  const returnToGame = () => Notifier.trigger(FrameEvent.FRAME_ON_SHOW, {});

  it.each<[moment: string, ...steps: (() => void)[]]>([
    ["while it opens", open, fail],
    ["while it opens, without a response", open, wait(11)],
    ["as soon as it is open", connect, end],
    ["during the login", connect, wait(1), fail],
    ["in the server's queue", connect, () => respond("Login", { Code: 16, Seconds: 5 }), end],
    ["in the game", enterGame, end],
    ["in the game, with an error", enterGame, fail],
    ["in the game, without a notification", enterGame, wait(14)],
    ["while reconnecting", enterGame, end, wait(1.1), fail],
    ["while reconnecting, without a response", enterGame, end, wait(20)],
    ["just back from the background", enterGame, returnToGame, fail],
    ["back from the background, after a failed attempt", enterGame, returnToGame, fail, fail],
    ["when the server logs the player out", enterGame, () => respond("TickOut", { Reason: 55 }), end],
  ])("%s: the player gets back into the game, with or without a question", (_moment, ...steps) => {
    for (const step of steps) step();
    expect(LoginManager.isContentServer).toBe(false);
    expect(canReconnect()).toBe(true);
  });

  it("shows no question in the background, and reconnects when the game returns", () => {
    enterGame();
    hostEvents.emit("hide");
    getConnection().fail();
    pass(1);
    expect(messageBoxes.length).toBe(0);
    expect(sockets.length).toBe(1);
    hostEvents.emit("show");
    expect(sockets.length).toBe(2);
    // The phone's network wakes up later than the game.
    getConnection().fail();
    expect(messageBoxes.length).toBe(0);
    expect(canReconnect()).toBe(true);
  });

  it("isn't reported just after the game has returned from the background", () => {
    enterGame();
    returnToGame();
    getConnection().fail();
    expect(messageBoxes.length).toBe(0);
    expect(getLoadingTexts().length).toBe(0);
    expect(sockets.length).toBe(2);
    pass(3.1);
    getConnection().fail();
    expect(messageBoxes.length).toBe(1);
    expect(sockets.length).toBe(2);
  });

  it("is restored over a slow network, even if the player is asked before the connection opens", () => {
    enterGame();
    getConnection().fail();
    pressButton("confirm");
    pass(12);
    expect(messageBoxes.length).toBe(2);
    getConnection().open();
    respond("Login", { Code: 0 });
    expect(LoginManager.isContentServer).toBe(true);
    expect(LoginManager.modalShown).toBe(false);
  });

  it("is restored even if the login takes long, for example while the game is loading", () => {
    enterGame();
    getConnection().end();
    let age = 0;
    for (let second = 0; second < 60 && !LoginManager.completed; second++) {
      if (core.TCP.connectStatus === core.TCP.CONNECT_STATUS_OPENING) {
        getConnection().open();
        age = 0;
      } else if (++age === 45) respond("Login", { Code: 0 });
      pass(1);
    }
    expect(LoginManager.isContentServer).toBe(true);
    expect(messageBoxes.length).toBe(0);
  });

  it("is retried even if the player opens the offered help", () => {
    enterGame();
    getConnection().fail();
    expect(messageBoxes[0].content).toMatch(/^i18n_11181\n errorcode: \d+$/);
    pressButton("cancel");
    expect(LoginManager.modalShown).toBe(false);
    expect(sockets.length).toBe(2);
  });

  it("shows its question again if the hall's scene has replaced it, but not if it was answered", () => {
    enterGame();
    getConnection().fail();
    Notifier.trigger(FrameEvent.VIEW_SCENE_CHANGE);
    pass(0.1);
    expect(messageBoxes.length).toBe(2);
    messageBoxes[0].callback?.({ confirm: true });
    getConnection().open();
    Notifier.trigger(FrameEvent.VIEW_SCENE_CHANGE);
    pass(0.1);
    expect(messageBoxes.length).toBe(2);
    expect(sockets.length).toBe(2);
  });

  /** Lets an hour pass in which each connection attempt ends with `end`. Returns the number of attempts. */
  function countAttempts(end = () => getConnection().fail()) {
    const before = sockets.length;
    for (let second = 0; second < 3600; second++) {
      pass(1);
      if (core.TCP.connectStatus === core.TCP.CONNECT_STATUS_OPENING) end();
    }
    return sockets.length - before;
  }

  it.each([
    { trouble: "the server is down", end: fail, tries: 120, asked: 1 },
    { trouble: "the network drops all data", end: () => {}, tries: 90, asked: 1 },
    {
      trouble: "the server closes every connection",
      end: () => [getConnection().open(), end()],
      tries: 120,
      // One for the lost connection, and one for each attempt.
      asked: 121,
    },
  ])("is restored without the player after an hour in which $trouble", ({ end, tries, asked }) => {
    enterGame();
    getConnection().fail();
    expect(Math.abs(countAttempts(end) - tries)).toBeLessThan(5);
    expect(messageBoxes.length).toBeLessThanOrEqual(asked);
    const count = sockets.length;
    while (sockets.length === count) pass(1);
    getConnection().open();
    respond("Login", { Code: 0 });
    expect(LoginManager.isContentServer).toBe(true);
    expect(LoginManager.modalShown).toBe(false);
  });

  it.each<[who: string, ...steps: (() => void)[]]>([
    ["the player is logged in on another device", () => respond("TickOut", { Reason: 1 }), end],
    ["the server is in maintenance", () => respond("TickOut", { Reason: 103 }), fail],
    ["the game is in the background", fail, () => hostEvents.emit("hide")],
    ["the player has signed out", fail, () => LoginManager.logoutGame()],
  ])("leads to no attempts while %s", (_who, ...steps) => {
    enterGame();
    for (const step of steps) step();
    expect(countAttempts()).toBe(0);
    hostEvents.emit("show");
  });

  it.each([
    { seconds: 8, asked: 0 },
    { seconds: 20, asked: 1 },
  ])("asks the player $asked times if the server restarts within $seconds s", ({ seconds, asked }) => {
    enterGame();
    getConnection().end();
    const isOpening = () => core.TCP.connectStatus === core.TCP.CONNECT_STATUS_OPENING;
    for (let tick = 0; tick < 10 * seconds; tick++) {
      pass(0.1);
      if (isOpening()) fail();
    }
    for (let second = 0; second < 30 && !isOpening(); second++) pass(1);
    getConnection().open();
    respond("Login", { Code: 0 });
    expect(messageBoxes.length).toEqual(asked);
    expect(LoginManager.isContentServer).toBe(true);
  });

  it("doesn't cause rapid attempts if the server ends each connection immediately", () => {
    enterGame();
    getConnection().end();
    for (let tick = 0; tick < 200; tick++) {
      if (core.TCP.connectStatus === core.TCP.CONNECT_STATUS_OPENING) {
        getConnection().open();
        getConnection().end();
      }
      pass(0.1);
    }
    expect(messageBoxes.length).toBe(1);
    expect(sockets.length).toBe(6);
  });
});

describe("a silent server", () => {
  it("is disconnected after the third warning without a message in between", () => {
    enterGame();
    pass(12);
    expect(getLoadingTexts()).toMatchObject([
      { text: "i18n_694", delay: 1, showWifi: true },
      { text: "i18n_694" },
    ]);
    playWithHeartBeats(1);
    pass(10);
    expect(sockets.length).toBe(1);
    pass(1.1);
    expect(sockets.length).toBe(2);
    expect(sockets[0].isClosed).toBe(true);
    expect(hostCalls.includes("loginByToken")).toBe(false);
  });

  it("is reported with the default text if the list of texts is empty", () => {
    const { tcpTimeOutTips } = SystemInfo;
    SystemInfo.tcpTimeOutTips = [];
    enterGame();
    pass(11);
    SystemInfo.tcpTimeOutTips = tcpTimeOutTips;
    expect(getLoadingTexts()).toMatchObject([{ text: "i18n_694" }]);
  });
});

describe("a server that logs the player out", () => {
  it.each([
    { button: "cancel", leads: "exitGameProgram" },
    { button: "confirm", leads: "restartOrExitMiniProgram" },
  ] as const)("because of another device lets the player exit or restart: $button", ({ button, leads }) => {
    const exitSpy = vi.spyOn(core.Device, leads).mockReturnValue();
    enterGame();
    respond("TickOut", { Reason: 1 });
    getConnection().end();
    pass(20);
    expect(messageBoxes.length).toBe(1);
    expect(messageBoxes[0].content.startsWith("i18n_11187")).toBe(true);
    expect(sockets.length).toBe(1);
    pressButton(button);
    expect(LoginManager.isOthersLogin).toBe(true);
    expect(exitSpy).toHaveBeenCalledTimes(1);
  });

  it("for maintenance shows a notice, and withdraws it when the player is admitted again", () => {
    const withdraw = vi.spyOn(stopServerNotices, "withdraw");
    enterGame();
    respond("TickOut", { Reason: 103 });
    expect(notices.length).toBe(1);
    expect(sockets.length).toBe(2);
    getConnection().open();
    respond("Login", { Code: 0 });
    expect(withdraw).toHaveBeenCalledExactlyOnceWith(notices[0]);
  });

  it("causes no question about the connection during maintenance, except for testers", () => {
    enterGame();
    Launcher.isServerDown = true;
    getConnection().fail();
    expect(messageBoxes.length).toBe(0);
    expect(getConnection().isClosed).toBe(false);
    core.ConsoleTool.$debugUID = [77];
    LoginManager.onTcpErr();
    core.ConsoleTool.$debugUID = [];
    expect(messageBoxes.length).toBe(1);
  });

  it("because of a server switch only notifies the listeners, and isn't contacted again", () => {
    const switched = vi.fn();
    Notifier.listen(FrameEvent.SERVER_SWITCHED, switched, switched);
    enterGame();
    respond("MultiServerSwitch", { Code: 0 });
    respond("TickOut", { Reason: 104 });
    getConnection().fail();
    pass(20);
    expect(switched).toHaveBeenCalledTimes(1);
    expect(messageBoxes.length).toBe(0);
    expect(sockets.length).toBe(1);
    Notifier.ignoreScope(switched);
  });

  it("causes no question after a server switch, even if it refuses the login", () => {
    enterGame();
    respond("MultiServerSwitch", { Code: 0 });
    getConnection().end();
    pass(1.1);
    getConnection().open();
    respond("Login", { Code: 5 });
    pass(20);
    expect(messageBoxes.length).toBe(0);
    expect(sockets.length).toBe(2);
  });

  it("asks the player to restart when its data has changed", () => {
    enterGame();
    const restart = vi.spyOn(core.Device, "restartMiniProgram").mockReturnValue();
    respond("ReloadConfig", { ConfigName: "ItemConfigData" });
    pressButton("confirm");
    expect(messageBoxes.length).toBe(1);
    expect(restart).toHaveBeenCalledTimes(1);
  });
});

it("asks the player once after 15 seconds of failed attempts, and keeps checking for maintenance", () => {
  const checkStopServer = vi.spyOn(Launcher, "checkStopServer").mockReturnValue();
  enterGame();
  getConnection().end();
  // All attempts hang, and the socket repeats them by itself.
  pass(46);
  expect(messageBoxes.length).toBe(1);
  expect(checkStopServer.mock.calls).toEqual([[], [], []]);
  expect(takeRequests()).toEqual([]);
  pressButton("confirm");
  getConnection().open();
  respond("Login", { Code: 0 });
  expect(LoginManager.completed).toBe(true);
});
