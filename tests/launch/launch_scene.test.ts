import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import { game as engine } from "#engine/game";
import { FrameEvent, UIEvents, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { hallScripts } from "#scripts/client_core/modules/chunks";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { Launcher } from "#scripts/launch/launcher";
import type { LoginScene } from "#scripts/launch/native_loading";
import { type OpenGame, openGame } from "../support/open_game";

interface Button {
  content: string;
  callback(): void;
}

const openedWindows: {
  name?: string;
  param?: { callback(): void; closeCallback?(): void; btns: Button[] };
}[] = [];
const watcher = {};
let game: OpenGame;
let scene: LoginScene;

beforeEach(async () => {
  game = await openGame();
  vi.spyOn(SystemInfo, "getRemoteConfig").mockResolvedValue();
  vi.spyOn(GALog, "ga").mockReturnValue();
  vi.spyOn(Launcher, "start").mockReturnValue();
  // Don't open the windows, which aren't tested here.
  vi.spyOn(core.UIModule.ViewFactory, "showView").mockReturnValue();
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    (request: ViewRequest) => openedWindows.push(request as never),
    watcher,
  );
  Object.assign(SystemInfo, { latestVersionInfo: undefined, isShowPrivacy: false });
  core.Storage.removeItem("local_privacy");
  core.Storage.removeItem(core.SDK.storage_version);
});
afterEach(() => {
  Notifier.ignoreScope(watcher);
  openedWindows.length = 0;
  vi.restoreAllMocks();
});

async function launch() {
  SceneManager.run("nativeLoading");
  scene = await game.waitUntil(() => engine.scene.getComponentInChildren<LoginScene>("nativeLoading"));
  await game.play(0.2);
}

const configure = (layer: Record<string, unknown> = {}) => {
  Object.assign(SystemInfo, layer);
  Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, layer);
};

/** Returns whether the login scene opens within the next seconds. */
async function canReachLogin() {
  await game.play(1.5);
  const isThere = () => engine.scene.name.startsWith("login");
  // The scene's files are read from the disk, which takes real time.
  for (let wait = 0; wait < 20 && !isThere(); wait++) {
    await new Promise((resolve) => setTimeout(resolve, 20));
    await game.play(0.05);
  }
  return isThere();
}

it("requests the device data, then the configuration, and opens the login with a full bar", async () => {
  await launch();
  expect(game.hostCalls.map(([method]) => method)).toContain("getSystemInfo");
  Notifier.trigger(FrameEvent.GET_NATIVE_SYSTEM_INFO, true);
  expect(SystemInfo.getRemoteConfig).toHaveBeenCalledOnce();
  await game.play(1);
  expect(scene.progressLbl.text).toBe("12%");
  expect(scene.verLbl.text).toBe("v3.2.90");
  expect(scene.setNode.active).toBe(false);
  configure();
  await game.play(0.9);
  expect(scene.progressLbl.text).toBe("100%");
  expect(scene.setNode.active).toBe(true);
  expect(await canReachLogin()).toBe(true);
});

it("lets testers choose a server first, as soon as the window for it has loaded", async () => {
  let bringScripts = () => {};
  hallScripts.load([() => new Promise<void>((resolve) => (bringScripts = resolve))]);
  await launch();
  DEBUG_MODEL = true;
  Notifier.trigger(FrameEvent.GET_NATIVE_SYSTEM_INFO, true);
  DEBUG_MODEL = false;
  expect(openedWindows).toEqual([]);
  bringScripts();
  await game.play(0.1);
  expect(SystemInfo.getRemoteConfig).not.toHaveBeenCalled();
  const [{ name, param }] = openedWindows;
  expect(name).toBe("debug_server_window");
  param?.closeCallback?.();
  expect(SystemInfo.getRemoteConfig).toHaveBeenCalledOnce();
});

it("keeps the bottom edge free on tall phones, which have a system bar there", async () => {
  engine.resize(720, 1440);
  await launch();
  expect(scene.bottomWidget.bottom).toBe(50);
  engine.resize(720, 1439);
  await openGame();
  await launch();
  expect(scene.bottomWidget.bottom).toBe(0);
  engine.resize(720, 1280);
});

describe("the newest app in the store", () => {
  const createOffer = (values: object) => ({
    appVersion: "33",
    isShowPrivacy: false,
    latestVersionInfo: { version: "120", updateContent: "", url: "https://store/", ...values },
  });
  const getButtons = () => openedWindows.findLast(({ name }) => name === "msg_box_window")?.param?.btns ?? [];

  it.each([
    ["with the same version", createOffer({ version: "33" }), 0],
    // Compared as strings, 9 would be greater than 33.
    ["with fewer digits", createOffer({ version: "9" }), 0],
    ["that isn't announced", createOffer({ noTips: 1 }), 0],
    ["that is optional", createOffer({}), 2],
    ["that is mandatory", createOffer({ loginLimit: 1 }), 1],
  ])("%s: the launch only waits for the player if there is an offer", async (_case, layer, count) => {
    await launch();
    configure(layer);
    expect(getButtons().length).toBe(count);
    expect(await canReachLogin()).toBe(count === 0);
  });

  it("is offered once per version if the operators configure that", async () => {
    const countOfferButtons = async (version: string) => {
      openedWindows.length = 0;
      await openGame();
      await launch();
      configure(createOffer({ version, once: 1 }));
      return getButtons().length;
    };
    expect(await countOfferButtons("120")).toBe(2);
    expect(await countOfferButtons("120")).toBe(0);
    expect(await countOfferButtons("121")).toBe(2);
    getButtons()[0].callback();
    expect(await canReachLogin()).toBe(true);
  });

  it("is offered again if the window of the offer couldn't be loaded", async () => {
    await launch();
    configure(createOffer({}));
    openedWindows.length = 0;
    Notifier.trigger(UIEvents.VIEW_LOAD_FAILED, "msg_box_window");
    await game.play(1.2);
    getButtons()[0].callback();
    expect(await canReachLogin()).toBe(true);
  });

  it("that is mandatory opens the store and signs the player out", async () => {
    const openUrl = vi.spyOn(core.Device, "openUrl").mockReturnValue();
    const logout = vi.spyOn(core.SDK, "logoutAccount").mockReturnValue();
    await launch();
    configure(createOffer({ loginLimit: 1 }));
    getButtons()[0].callback();
    expect(openUrl.mock.calls).toEqual([[{ url: "https://store/" }]]);
    expect(logout).toHaveBeenCalledTimes(1);
    expect(await canReachLogin()).toBe(false);
  });
});

it("waits for the consent of new players, even if the configuration arrives twice", async () => {
  await launch();
  configure({ isShowPrivacy: true });
  configure();
  const privacyWindows = openedWindows.filter(({ name }) => name === "children_privacy_window");
  expect(privacyWindows.length).toBe(2);
  expect(await canReachLogin()).toBe(false);
  privacyWindows[1].param?.callback();
  expect(await canReachLogin()).toBe(true);

  await openGame();
  core.Storage.setItem("local_privacy", 1);
  await launch();
  configure();
  expect(await canReachLogin()).toBe(true);
});

it("asks for the consent only after the texts of the player's language have loaded", async () => {
  await launch();
  I18N.lanLoadedMap = {};
  configure({ isShowPrivacy: true });
  expect(await canReachLogin()).toBe(false);
  expect(openedWindows).toEqual([]);
  I18N.setLanLoaded(I18N.lang);
  Notifier.trigger(FrameEvent.SYS_LAN_CONFIG_LOADED);
  expect(openedWindows.map(({ name }) => name)).toEqual(["children_privacy_window"]);
});

it("loads the operators' scripts first, restarts after a failure, and reports each cause once", async () => {
  const uploadLogTimely = vi.spyOn(GALog, "uploadLogTimely").mockReturnValue();
  let isBroken = true;
  const loads: string[] = [];
  vi.spyOn(assets, "loadBundle").mockImplementation(async (name) => {
    loads.push(name);
    if (isBroken && name === "two") throw new Error("lost");
    return {} as never;
  });
  SystemInfo.scriptBundles = ["one", "two"];
  await launch();
  await game.play(10);
  // The intervals between the attempts grow. Otherwise, there would be hundreds of attempts.
  expect(loads.length).toBeLessThan(40);
  expect(uploadLogTimely).toHaveBeenCalledTimes(1);
  expect(uploadLogTimely.mock.calls[0][1]).toBe("err_tcp");
  expect(game.hostCalls).toEqual([]);
  isBroken = false;
  await game.play(6);
  expect(loads.slice(-2)).toEqual(["one", "two"]);
  expect(game.hostCalls.map(([method]) => method)).toEqual(["getSystemInfo"]);
});
