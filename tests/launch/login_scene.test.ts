import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { game as engine } from "#engine/game";
import { FrameEvent, UIEvents, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Launcher } from "#scripts/launch/launcher";
import type { LoginScene } from "#scripts/launch/login_scene";
import { type OpenGame, openGame } from "../support/open_game";

const watcher = {};
const openedWindows: ViewRequest[] = [];
let game: OpenGame;
let scene: LoginScene;

beforeEach(async () => {
  game = await openGame();
  vi.spyOn(Launcher, "start").mockReturnValue();
  vi.spyOn(core.UIModule.ViewFactory, "showView").mockReturnValue();
  Notifier.listen(FrameEvent.VIEW_EVENT, (request: ViewRequest) => openedWindows.push(request), watcher);
  SceneManager.run("LoginScene");
  scene = await game.waitUntil(() => engine.scene.getComponentInChildren<LoginScene>("LoginScene"));
  await game.play(0.05);
});
afterEach(() => {
  Notifier.ignoreScope(watcher);
  openedWindows.length = 0;
  core.UserInfo.userId = 0;
  vi.restoreAllMocks();
});

it("starts the launch once, even if the texts load again, and shows the player's ID", () => {
  Notifier.trigger(FrameEvent.SYS_LAN_CONFIG_LOADED);
  expect(engine.scene.name).toBe("login_scene");
  expect(vi.mocked(Launcher.start)).toHaveBeenCalledTimes(1);
  core.UserInfo.userId = 12;
  expect(scene.uidLbl.text).toMatch(/^u\d\d21$/);
});

describe("the login", () => {
  const FLAG = "changeAccount_hwGoogle_flag";

  it.each([
    ["a new player as guest", {}, "", "", "guest"],
    ["a returning player by token", {}, "token", "", "token"],
    ["nobody after a request to change the account", {}, "", '{"token":"t","time":1}', "window"],
    ["nobody if players choose their account", { forcePopLoginAccountWindow: true }, "token", "", "window"],
    ["nobody if guests are disabled", { autoLoginByGuset: false }, "", "", "window"],
    ["with the channel's own method", { channel: "yidun" }, "", "", "yidun"],
    ["nobody before a tap", { autoLogin: 0 }, "token", "", "button"],
  ])("signs in %s", async (_case, layer, token, flag, loginMethod) => {
    Object.assign(SystemInfo, layer);
    core.Storage.setSecret(FLAG, flag);
    vi.spyOn(core.SDK, "getToken").mockReturnValue();
    core.UserInfo.token = token;
    const login = vi.spyOn(core.SDK, "login").mockReturnValue();
    Notifier.trigger(FrameEvent.ON_START_LOGIN);
    const loginMethods = login.mock.calls.map(([, chosen]) => chosen);
    if (loginMethod === "window") {
      const [{ name, param }] = openedWindows;
      expect([loginMethods, name, param]).toMatchObject([
        [],
        "login_account_window",
        { changeAccount: flag },
      ]);
      // The flag is used once and then removed, because it contains a token.
      expect(core.Storage.getSecret(FLAG)).toBe("");
      // The window's file may fail to load at first.
      Notifier.trigger(UIEvents.VIEW_LOAD_FAILED, "login_account_window");
      await game.play(1.1);
      // A failed login starts again.
      Notifier.trigger(FrameEvent.ON_START_LOGIN);
      for (const request of openedWindows.slice(1))
        expect(request).toMatchObject({ name, param: { changeAccount: flag } });
      expect(openedWindows.length).toBe(3);
      expect(login).toHaveBeenCalledTimes(0);
    } else if (loginMethod === "button") {
      expect(loginMethods).toEqual([]);
      expect(scene.btnLogin.active).toBe(true);
      expect(scene.progressBar.node.active).toBe(false);
      game.tap(scene.btnLogin);
      expect(login.mock.calls).toEqual([[null, "token"]]);
      Notifier.trigger(FrameEvent.ON_LOGIN_END);
      expect(scene.btnLogin.active).toBe(false);
      expect(scene.progressBar.node.active).toBe(true);
    } else {
      expect(loginMethods).toEqual([loginMethod]);
      expect(openedWindows.length).toBe(0);
    }
  });
});

describe("the progress bar", () => {
  const startTask = (progressTime: number, progressRate: number, ...tips: string[]) =>
    Notifier.trigger(GameEventType.ON_LOADTASK_PROGRESS, { progressTime, progressRate, tips });

  it("advances more and more slowly while a task takes longer than expected", async () => {
    startTask(2, 30, "i18n_12090");
    const seen: number[] = [];
    for (const seconds of [2.05, 2.2, 2.45, 2.65, 0.35]) {
      await game.play(seconds);
      seen.push(Number.parseInt(scene.progressLbl.text, 10));
    }
    expect(seen.map((percent) => Math.round(percent / 10))).toEqual([3, 6, 9, 10, 0]);
    for (let second = 0; second < 30; second++) await game.play(1);
    // No more than six dots are added.
    expect(scene.tipLabel.text).toMatch(/[^.]\.{6}$/);
  });

  it("shows the tasks in order, and stays full after the last one", async () => {
    startTask(1, 40, "i18n_12086", "i18n_12087");
    startTask(1, 40, "i18n_12090");
    expect(scene.tipLabel.text).toBe("Game login in progress");
    await game.play(0.5);
    expect(scene.progressLbl.text).toBe("20%");
    await game.play(1.5);
    expect(scene.progressLbl.text).toBe("80%");
    Notifier.trigger(GameEventType.ON_LOADTASK_END);
    await game.play(5);
    expect(scene.progressLbl.text).toBe("100%");
  });
});

it("offers to clear the cache if loading takes long and the operators enable it", async () => {
  Object.assign(SystemInfo, { loadTaskClearCacheMode: 2, loadTaskClearCacheShowTimeout: 5 });
  const restart = vi.spyOn(core.Device, "restartOrExitMiniProgram").mockReturnValue();
  const modal = vi.spyOn(GF, "showModal").mockReturnValue(undefined);
  Notifier.trigger(GameEventType.ON_LOADTASK_END);
  await game.play(4.9);
  expect(scene.clearCacheNode.active).toBe(false);
  await game.play(0.2);
  expect(scene.clearCacheLabelArr.map(({ text }) => text)[2]).toBe("Clear Cache");
  game.tap(scene.clearCacheNode.find("button:but") as never);
  const [{ content, success }] = modal.mock.calls[0] as [{ content: string; success(): void }];
  expect(content).toBe("i18n_703");
  success();
  await game.play(1.1);
  expect(restart).toHaveBeenCalledOnce();
});
