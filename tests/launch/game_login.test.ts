import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { GamePlayer } from "#scripts/entity/game_player";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Launcher } from "#scripts/launch/launcher";
import { LoginManager } from "#scripts/launch/login_manager";
import { Code } from "#server/game/request_error";
import { clock as stepClock } from "../client_core/scripted_connections";
import {
  connect,
  enterGame,
  errors,
  getConnection,
  hostCalls,
  messageBoxes,
  notices,
  pass,
  playWithHeartBeats,
  pressButton,
  respond,
  shareModule,
  signIn,
  signOut,
  sockets,
  takeRequests,
  windows,
} from "./game_server";

const { UserInfo } = core;
const onLoggedIn = vi.fn();
const owner = {};

beforeEach(() => {
  signIn();
  Notifier.listen(FrameEvent.ON_GAME_LOGINED, onLoggedIn, owner);
});

afterEach(() => {
  Notifier.ignoreScope(owner);
  onLoggedIn.mockClear();
  shareModule.handleSNSShare.mockClear();
  SystemInfo.reconnectForceLogin = true;
  signOut();
});

const countLogins = () => takeRequests().filter(({ name }) => name === "Login").length;

describe("the game login", () => {
  it("sends the IDs of the player and their inviter, and enters the game", () => {
    shareModule.wxQuery = { shareRoleId: "abc", sharerId: "12", shareId: "undefined", funcType: "friend" };
    connect();
    expect(takeRequests()).toMatchObject([
      {
        name: "Login",
        UserId: 77,
        AuthorCode: "secret code",
        ClientVersion: "v3.2.90",
        OpenId: "",
        InviterPlayerId: 0,
        InviterAccountId: 12,
        InviteShareId: "",
        InviteFuncType: "friend",
      },
    ]);
    expect(LoginManager.isContentServer).toBe(false);
    respond("Login", { Code: 0, ServerTs: 5 });
    expect(takeRequests()).toMatchObject([
      { name: "PersistClientSet", type: 3002, intData: 0, strData: "en" },
    ]);
    expect(onLoggedIn).toHaveBeenCalledTimes(1);
    expect(LoginManager.isContentServer).toBe(true);
  });

  it("is repeated every five seconds until the server responds, however many callers ask for it", () => {
    connect();
    pass(3);
    LoginManager.connect();
    expect(countLogins()).toBe(2);
    pass(4.9);
    expect(countLogins()).toBe(0);
    pass(0.2);
    expect(countLogins()).toBe(1);
    respond("Login", { Code: 0 });
    takeRequests();
    pass(6);
    expect(countLogins()).toBe(0);
  });

  it("is repeated on each new connection, but not while the response may still arrive", () => {
    enterGame();
    getConnection().end();
    pass(1.1);
    getConnection().open();
    expect(countLogins()).toBe(1);
    pass(6);
    expect(countLogins()).toBe(0);
    respond("HeartBeat", { ServerTs: clock.now() });
    pass(5);
    expect(countLogins()).toBe(1);
    // The login on the previous connection doesn't log the player in on the new one.
    LoginManager.connect();
    expect(countLogins()).toBe(1);
    expect(LoginManager.completed).toBe(false);
    respond("Login", { Code: 0 });
    expect(LoginManager.completed).toBe(true);
  });

  it("waits in the queue of a full server, and then tries again", () => {
    connect();
    respond("Login", { Code: 16, Seconds: 30 });
    expect(windows).toEqual([["login_waiting_window", 30]]);
    takeRequests();
    playWithHeartBeats(29);
    expect(countLogins()).toBe(0);
    expect(UserInfo.loginWaiting).toBe(true);
    playWithHeartBeats(1);
    expect(countLogins()).toBe(1);
    expect(UserInfo.loginWaiting).toBe(false);
    respond("Login", { Code: 16 });
    expect(windows[1]).toEqual(["login_waiting_window", 10]);
    // If something else closes the waiting window, the client logs in again immediately.
    Notifier.trigger(FrameEvent.VIEW_HIDE_FINISH, { className: "login_waiting_window" } as never);
    expect(countLogins()).toBe(1);
    respond("Login", { Code: 0 });
    expect(LoginManager.completed).toBe(true);
  });

  it("leaves the queue if the player logs out", () => {
    connect();
    respond("Login", { Code: 16, Seconds: 30 });
    LoginManager.logoutGame();
    expect(UserInfo.loginWaiting).toBe(false);
    pass(31);
    expect(sockets.length).toBe(1);
  });

  it("leaves the queue if the server logs the player out, and is sent on the next connection", () => {
    connect();
    respond("Login", { Code: 16, Seconds: 30 });
    respond("TickOut", { Reason: 55 });
    getConnection().open();
    expect(sockets.length).toBe(2);
    expect(countLogins()).toBe(1);
  });

  it("ends during maintenance, and succeeds when the server admits players again", () => {
    connect();
    // Maintenance begins just as the server is about to admit the player.
    respond("Login", { Code: 7 }, { Code: 0 });
    expect(Launcher.isServerDown).toBe(true);
    expect(getConnection().isClosed).toBe(true);
    expect(notices.length).toBe(1);
    pass(20);
    expect(sockets.length).toBe(1);
    expect(messageBoxes.length).toBe(0);
    expect(LoginManager.completed).toBe(false);
    LoginManager.connect();
    getConnection().open();
    respond("Login", { Code: 0 });
    expect(LoginManager.completed).toBe(true);
  });

  it.each([
    ["3.2.91,more", "Too old! \nThe latest version is 3.2.91."],
    [undefined, "Too old! "],
  ])("asks the player for a newer version: %s", (Msg, content) => {
    connect();
    respond("Login", { Code: 8, Msg });
    pass(20);
    expect(messageBoxes.length).toBe(1);
    expect(messageBoxes[0].content).toEqual(content);
    expect(sockets.length).toBe(1);
    pressButton("confirm");
    expect(hostCalls).toContain("exitGameProgram");
  });

  it("that is refused is retried with new account logins at growing intervals, then asks the player", () => {
    connect();
    respond("Login", { Code: Code.IllegalParameter, Msg: "no", GamePlayer: { Token: "secret token" } });
    expect(JSON.stringify(errors)).toContain("tcp登录失败");
    expect(JSON.stringify(errors)).not.toContain("secret");
    // The first retry is immediate and uses the same account login; later ones renew it.
    expect(sockets.length).toBe(2);
    expect(hostCalls).toEqual([]);
    getConnection().open();
    respond("Login", { Code: Code.IllegalParameter });
    pass(0.8);
    expect(sockets.length).toBe(2);
    expect(hostCalls).toEqual([]);
    for (const seconds of [0.3, 3, 6]) {
      pass(seconds);
      expect(hostCalls.splice(0)).toEqual(["loginByToken"]);
      core.SDK.onLoginResult({ userId: 77, authorCode: "new code" });
      getConnection().open();
      expect(takeRequests()).toMatchObject([{ AuthorCode: "new code" }]);
      respond("Login", { Code: Code.IllegalParameter });
    }
    expect(sockets.length).toBe(5);
    expect(messageBoxes.length).toBe(1);
    pressButton("confirm");
    core.SDK.onLoginResult({});
    expect(messageBoxes[1].content).toBe("i18n_12064");
    pressButton("confirm");
    // The account service doesn't respond.
    pass(20);
    expect(messageBoxes.length).toBe(3);
    expect(messageBoxes[2]?.content).toBe("i18n_12064");
    pressButton("confirm");
    core.SDK.onLoginResult({ userId: 77 });
    getConnection().open();
    respond("Login", { Code: 0 });
    expect(LoginManager.completed).toBe(true);
  });
});

describe("back from the background", () => {
  it("keeps the connection after a short absence, and opens a new one after a long absence", () => {
    enterGame();
    playWithHeartBeats(3);
    onLoggedIn.mockClear();
    shareModule.startTime = clock.now();
    stepClock.advance(60_000);
    LoginManager.connect();
    pass(4);
    expect(onLoggedIn).toHaveBeenCalledTimes(1);
    expect(sockets.length).toBe(1);
    expect(windows).toEqual([]);

    shareModule.startTime = clock.now() - 91_000;
    LoginManager.connect();
    expect(getConnection().isClosed).toBe(true);
    expect(LoginManager.completed).toBe(false);
    pass(0.9);
    expect(sockets.length).toBe(1);
    pass(0.2);
    getConnection().open();
    expect(countLogins()).toBe(1);
    respond("Login", { Code: 0 });
    expect(LoginManager.completed).toBe(true);
    expect(messageBoxes.length).toBe(0);
  });

  it("lets the share module handle a return from sharing, and completes a login that was lost", () => {
    enterGame();
    onLoggedIn.mockClear();
    shareModule.isShare = true;
    LoginManager.connect();
    expect(shareModule.handleSNSShare).toHaveBeenCalledTimes(1);
    expect(onLoggedIn).toHaveBeenCalledTimes(0);
    getConnection().end();
    pass(1.1);
    getConnection().open();
    respond("Login", { Code: 0 });
    expect(shareModule.handleSNSShare).toHaveBeenCalledTimes(2);
    expect(LoginManager.completed).toBe(true);
  });

  it("doesn't disturb a login that is in progress", () => {
    SystemInfo.webSocketUrl = "";
    LoginManager.connect();
    expect(sockets.length).toBe(0);
  });
});

describe("a resumed game", () => {
  const record = { timeManger: { LastLoginTime: 0 }, Token: "t", MaxProgress: 1 };

  it.each([
    [true, 10, "Login"],
    [false, 10, "Reconnect"],
    [false, -10, "Login"],
  ])("forced login %s, last login %i s from now: sends %s", (isForced, seconds, name) => {
    vi.spyOn(GameDataPlayer, "getGamePlayer").mockReturnValue(record as GamePlayer);
    enterGame();
    record.timeManger.LastLoginTime = clock.now() / 1000 + seconds;
    SystemInfo.reconnectForceLogin = isForced;
    getConnection().end();
    pass(1.1);
    getConnection().open();
    expect(takeRequests()).toMatchObject([{ name }]);
    respond(name as "Login", { Code: 0 });
    expect(LoginManager.completed).toBe(true);
  });
});
