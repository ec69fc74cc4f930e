import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { frameRate } from "#engine/frame_rate";
import { host, hostEvents } from "#engine/host";
import { scheduler } from "#engine/scheduler";
import "#scripts/client_core/settings/and_config";
import "#scripts/client_core/phone/and_frame";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { NetworkType } from "#scripts/client_core/modules/enums";
import { FrameInterface, ModuleMaps } from "#scripts/client_core/phone/frame_interface";
import { Propagater } from "#scripts/client_core/phone/propagate";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { CoreConfig } from "#scripts/client_core/settings/default_config";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

const tips = { showTip: vi.fn(), msgBox: vi.fn() };
const sdk = { requestIPLocInfo: vi.fn(), checkNotifyAuthor: vi.fn() };
const share = { initConfig: vi.fn() };
const music = { pauseMusicURL: vi.fn(), resumeMusicURL: vi.fn() };
const socket = { reconnet: vi.fn() };
for (const [name, service] of Object.entries({ UIUtils: tips, Share: share, AudioHelper: music }))
  core.setModule(name, service);
Object.assign(core.SDK, sdk);
Object.assign(core.TCP, socket);
SystemInfo.onModuleInitStart();
const initialFrameRate = frameRate.limit;

const { Device, Frame } = core;
const listener = vi.fn();
const owner = {};
let hostCalls: unknown[][];

beforeEach(() => {
  hostCalls = [];
  vi.spyOn(host, "call").mockImplementation((_type, ...call) => void hostCalls.push(call));
  vi.clearAllMocks();
});

afterEach(() => {
  Notifier.ignoreScope(owner);
  DEBUG_MODEL = false;
  Device.testBenchMarkLevel = -1;
  frameRate.limit = initialFrameRate;
  SystemInfo.appVersion = "";
  UserInfo.gameEnter = undefined;
  vi.restoreAllMocks();
});

describe("the version for phones", () => {
  it("creates each service once, and makes it available by name", () => {
    expect(globalThis.and).toBe(Frame);
    expect(FrameInterface.FrameInstance).toBe(Frame);
    for (const name of Object.keys(ModuleMaps)) {
      expect(core.getModule(name)).toBeInstanceOf(ModuleMaps[name]);
      expect(Frame).toHaveProperty(name, core.getModule(name));
    }
    expect(Frame).toMatchObject({ platform: "and", booted: true, inited: true, isForeground: true });
  });

  it("applies its own settings over those for all phones", () => {
    expect(SystemInfo).toMatchObject({ intClientId: 24403, channel: "hwGoogle", powerSavingTime: 45 });
    expect(SystemInfo.getVersionInfo()).toBe("v3.2.90_56475");
    expect(SystemInfo.Relaxs).toEqual({ relaxs: { TableCellRelax: 5 } });
    expect(SystemInfo.showAIHelpVer).toBe(14);
    expect(frameRate.limit).toBe(60);
  });

  it("only exists on phones, and finds its services at the address that the page sets", async () => {
    vi.spyOn(console, "info").mockReturnValue();
    const before = { $platform, DEBUG_MODEL, $Global, and: globalThis.and };
    const load = async (platform: typeof $platform) => {
      const PlatformConfig = { storage5: "https://far/", powerSavingTime: 7 };
      Object.assign(globalThis, { $platform: platform, and: undefined, $Global: { PlatformConfig } });
      vi.resetModules();
      await import("#scripts/client_core/settings/and_config");
      await import("#scripts/client_core/phone/and_frame");
      const { CoreConfig } = await import("#scripts/client_core/settings/default_config");
      return [typeof globalThis.and, $Global.PlatformConfig?.deviceId, CoreConfig.SYS.and] as const;
    };
    const elsewhere = await load("h5");
    const phone = await load("and");
    Object.assign(globalThis, before);
    expect(elsewhere).toEqual(["undefined", undefined, undefined]);
    expect(phone).toEqual(["object", "and", expect.objectContaining({ loginUrl: "https://far/" })]);
    expect(phone[2]?.powerSavingTime).toBe(7);
    expect(CoreConfig.SYS.and?.powerSavingTime).toBeUndefined();
  });
});

describe("the interface to the platform that runs the game", () => {
  it("notices when the app goes to the background and returns", () => {
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, listener, owner);
    Notifier.listen(FrameEvent.FRAME_ON_HIDE, listener, owner);
    hostEvents.emit("hide");
    expect(Frame.isForeground).toBe(false);
    hostEvents.emit("show");
    expect(Frame.isForeground).toBe(true);
    expect(listener.mock.calls).toEqual([[null], [{ scene: 1001, query: {} }]]);
    expect(socket.reconnet).not.toHaveBeenCalled();
    UserInfo.gameEnter = true;
    hostEvents.emit("show");
    expect(socket.reconnet).toHaveBeenCalledOnce();
  });

  it("checks the network when the socket fails or the player returns", () => {
    Notifier.listen(FrameEvent.NETWORK_CONNECT_CHANGED, listener, owner);
    const network = vi.spyOn(host, "getNetworkKind").mockReturnValue("none");
    Notifier.trigger(FrameEvent.TCP_ERROR);
    expect(Device.networkConnected()).toBe(false);
    expect(Device.networkType).toEqual(NetworkType.NONE);
    network.mockReturnValue("mobile");
    hostEvents.emit("show");
    expect(Device.networkConnected()).toBe(true);
    expect(Device.isWifiNetworkType()).toBe(false);
    network.mockReturnValue("lan");
    Notifier.trigger(FrameEvent.TCP_OPENED);
    expect(Device.isWifiNetworkType()).toBe(true);
    expect(listener).toHaveBeenCalledTimes(2);
  });

  it("requests the player's location and the settings for shares once", () => {
    sdk.requestIPLocInfo.mockImplementationOnce(() => {
      throw new Error("on purpose");
    });
    for (let call = 0; call < 3; call++) Frame.requestModelDatas();
    expect(sdk.requestIPLocInfo).toHaveBeenCalledTimes(2);
    expect(share.initConfig).toHaveBeenCalledOnce();
  });

  it.each([
    ["", 1],
    ["   ", 1],
    [" a ", 0],
  ])("checks %j as a name: refused %d", (text, refused) => {
    Frame.checkTouchyWords(text, listener);
    expect(listener).toHaveBeenLastCalledWith(refused);
  });

  it("returns simple facts about the platform", () => {
    expect([1046, 1047, 1048, 1049, 1050].filter((scene) => Frame.isSceneApplicationCode(scene))).toEqual([
      1047, 1048, 1049,
    ]);
    expect(Frame.isValids()).toBe(false);
    expect(Frame.isValids({ isValid: true })).toBe(true);
    expect(Frame.isValids({ isValid: true }, null)).toBe(false);
    expect(Frame.IsNativePlatform()).toBe(true);
    expect(Frame.IsWechatPlatform()).toBe(false);
    expect(Frame.isColorSignExistSync()).toBe(2);
  });

  it("reports an operation that isn't implemented", () => {
    DEBUG_MODEL = true;
    const info = vi.spyOn(Log, "i").mockReturnValue();
    expect(Frame.addShortcut()).toBeUndefined();
    expect(core.FileSystem.writablePath("a")).toBe("a");
    expect(info.mock.calls).toEqual([
      ["[FrameInterface]", "addShortcut", "Not implemented ！"],
      ["[FileSystem]", "writablePath", "Not implemented ！"],
    ]);
  });

  it("shows a dialog, given as one record or as a title with a text", () => {
    const success = vi.fn();
    Frame.showModal({ title: "i18n_3", confirmText: "i18n_27", success });
    Frame.showModal("title", "content", success);
    expect(tips.msgBox.mock.calls).toEqual([
      [{ title: "i18n_3", confirmText: "i18n_27", success, callback: success }],
      [{ title: "title", content: "content", callback: success }],
    ]);
  });

  it.each([
    ["", true, false],
    ["13", false, false],
    ["15", false, true],
    ["16", true, true],
  ])("with version %j, the app shares: %s, and has customer service: %s", (version, shares, helps) => {
    SystemInfo.appVersion = version;
    expect(Frame.canShare2SNS()).toEqual(shares);
    expect(Device.supportCustomerService()).toEqual(helps);
    // The call succeeds even if the app has no page for customer service.
    expect(Device.openCustomerService()).toBe(true);
  });
});

describe("the device", () => {
  it.each([
    [-1, 60],
    [2, 60],
    [1, 40],
    [0, 40],
  ])("of level %d runs at %d frames a second", (level, rate) => {
    Device.testBenchMarkLevel = level;
    Device.setFrameRate(0);
    expect(frameRate.limit).toBe(rate);
  });

  it("runs at the frame rate that the player has chosen", () => {
    core.Storage.setItem("localFrameRate", 30);
    Device.setFrameRate();
    core.Storage.removeItem("localFrameRate");
    expect(frameRate.limit).toBe(30);
    expect(Device.getLocalFrameRate(25)).toBe(25);
  });

  it.each([
    ["", 11],
    ["Unknown Device", 11],
    ["iPhone X", 10],
    ["iPhone XS Max", 11],
    ["iPhone SE", 9],
    ["iPhone12,3", 12],
    ["iPhone 11<iPhone13,4>", 13],
    ["Tablet", 11],
  ])("%j is of generation %d", (model, generation) => {
    const before = UserInfo.model;
    UserInfo.model = model;
    expect(Device.iosVersionLevel()).toBe(generation);
    UserInfo.model = before;
  });

  it("copies a text through the app", () => {
    Device.setClipboardData({ data: "r5", success: listener });
    Device.setClipboardData({});
    expect(hostCalls).toEqual([
      ["copyText", "r5"],
      ["copyText", ""],
    ]);
    expect(listener).toHaveBeenCalledOnce();
    expect(tips.showTip.mock.calls).toEqual([["i18n_10431"], ["i18n_10431"]]);
  });

  it("opens web pages, and nothing else", () => {
    const open = vi.fn();
    vi.stubGlobal("open", open);
    for (const url of ["https://x/", "javascript:alert(1)", ""]) Device.openUrl({ url });
    vi.unstubAllGlobals();
    expect(open.mock.calls).toEqual([["https://x/", "_blank", "noopener,noreferrer"]]);
  });

  it.each([
    { page: "is there", answer: async () => new Response(), way: "reload" },
    {
      page: "has no server behind its proxy",
      answer: async () => new Response("", { status: 502 }),
      way: "line",
    },
    { page: "can't be reached", answer: () => Promise.reject(new TypeError()), way: "line" },
  ])("only reloads a page that can be loaded again: it $page", async ({ answer, way }) => {
    vi.stubGlobal("location", { href: "http://game/", reload: () => listener("reload") });
    vi.stubGlobal("reloadWhenOnline", listener);
    vi.stubGlobal("fetch", answer);
    host.restart();
    await vi.waitFor(() => expect(listener).toHaveBeenCalledExactlyOnceWith(way));
    vi.unstubAllGlobals();
  });

  it("waits a moment before a restart, so that listeners can finish", () => {
    const restart = vi.spyOn(host, "restart").mockReturnValue();
    Notifier.listen(FrameEvent.ON_RESTART, listener, owner);
    Device.restartMiniProgram();
    scheduler.step(0.2);
    expect(listener).toHaveBeenCalledTimes(1);
    expect(restart).toHaveBeenCalledTimes(0);
    scheduler.step(0.2);
    expect(restart).toHaveBeenCalledOnce();
  });
});

describe("a rewarded video", () => {
  const options = { success: vi.fn(), failed: vi.fn(), error: vi.fn() };
  const countEnds = () => [options.success.mock.calls.length, options.failed.mock.calls.length];

  it.each([
    ["0", [1, 0]],
    [0, [1, 0]],
    ["1", [0, 1]],
    ["", [0, 1]],
  ])("that ends with code %j counts once", (code, outcome) => {
    core.RewardedAdManager.show(options);
    expect(hostCalls).toEqual([["showAD", "show"]]);
    expect(music.pauseMusicURL).toHaveBeenCalledTimes(1);
    core.RewardedAdManager.onRewardCallback({ code });
    core.RewardedAdManager.onRewardCallback({ code });
    expect(countEnds()).toEqual(outcome);
    expect(music.resumeMusicURL).toHaveBeenCalledTimes(2);
  });

  it("refuses a second one while it runs, and allows one right after", () => {
    const second = { error: vi.fn(), success: vi.fn() };
    options.success.mockImplementationOnce(() => core.RewardedAdManager.show(second));
    core.RewardedAdManager.show(options);
    core.RewardedAdManager.show(second);
    expect(second.error).toHaveBeenCalledOnce();
    core.RewardedAdManager.onRewardCallback({ code: 0 });
    core.RewardedAdManager.onRewardCallback({ code: 0 });
    expect([...countEnds(), second.success.mock.calls.length]).toEqual([1, 0, 1]);
  });

  it("that never ends is given up after a while, and the music returns", () => {
    core.RewardedAdManager.show(options);
    scheduler.step(60);
    expect(options.error).not.toHaveBeenCalled();
    scheduler.step(60);
    expect(options.error).toHaveBeenCalledTimes(1);
    expect(music.resumeMusicURL).toHaveBeenCalledTimes(1);
  });
});

it.each([
  [0, "often"],
  [0.74, "often"],
  [0.76, "seldom"],
])('picks the text to share by weight: the random number %d results in "%s"', (draw, picked) => {
  const config = { sharePointId: "1", shareSchemeId: "1", sharePicUrl: "" };
  SystemInfo.shareConfigs = {
    mine: [
      { ...config, shareContent: "often", weight: 3 },
      { ...config, shareContent: "seldom" },
    ],
  };
  Propagater.getShareConfig();
  vi.spyOn(Math, "random").mockReturnValue(draw);
  expect(Propagater.getShareConfigInfoAutoWeight()?.mine?.shareContent).toBe(picked);
});
