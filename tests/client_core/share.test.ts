import { afterAll, afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { game } from "#engine/game";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Share, type ShareParams } from "#scripts/client_core/phone/share";
import { ShareConfig } from "#scripts/client_core/phone/share_config";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import "#scripts/client_core/main";

const clock = installFakeClock(Date.UTC(2026, 11, 1));
const settings = { ...SystemInfo };
const post = vi.spyOn(core.Frame, "Share2SNS");
const canShare = vi.spyOn(core.Frame, "canShare2SNS");
const tips = { showTip: vi.fn(), msgBox: vi.fn() };
const config = new ShareConfig("mine", { sharePointId: "p1", shareSchemeId: "s1", shareContent: "Come!" });
const outcome: string[] = [];
/** Returns the parameters of a share that was passed to the platform. */
const getPostedShare = (turn: number) => post.mock.calls[turn][0] as { query: string; success(): void };

beforeEach(() => {
  Object.assign(SystemInfo, settings, { shareCfgTime: 2, shareCfgRate: 0.3, shareFailTips: ["again"] });
  Object.assign(UserInfo, { userId: 7, userName: "Ann & Bo", roleId: 9 });
  vi.spyOn(Log, "w").mockReturnValue();
  core.subModules.set("UIUtils", tips as object);
  post.mockReset();
  canShare.mockReturnValue(true);
  Share.onModuleInitStart();
  outcome.length = 0;
});

afterEach(() => {
  Share.clean();
  Notifier.ignoreScope(Share);
  vi.clearAllMocks();
});

afterAll(() => clock.restore());

const startShare = (params: ShareParams = {}) =>
  Share.start({
    shareKey: config,
    success: () => outcome.push("success"),
    fail: () => outcome.push("fail"),
    ...params,
  });

/** Keeps the game in the background for this many seconds, as while a player is sharing. */
function hideApp(seconds: number) {
  Notifier.trigger(FrameEvent.FRAME_ON_HIDE);
  clock.advance(seconds * 1000);
  Notifier.trigger(FrameEvent.FRAME_ON_SHOW, { query: { from: "friend" } });
}

const advanceTime = (seconds: number) => {
  for (let passed = 0; passed < seconds; passed++) game.step(1);
};

describe("a share", () => {
  it.each([
    [{}, 2, 0, "success"],
    [{}, 1.5, 0.3, "success"],
    [{}, 1.5, 0.29, "fail"],
    [{ shareCfgTime: 0 }, 0, 0, "success"],
    [{ checkShareCallBack: 1 }, 60, 0.9, "fail"],
  ])("with %o, after %s seconds and with the random number %s is a %s", (values, seconds, luck, result) => {
    Object.assign(SystemInfo, values);
    vi.spyOn(Math, "random").mockReturnValue(luck);
    startShare();
    hideApp(seconds);
    Share.handleSNSShare();
    Share.handleSNSShare();
    expect(outcome).toEqual([result]);
    expect(Share.isShare).toBe(false);
    expect(tips.showTip.mock.calls).toEqual(result === "fail" ? [["again"]] : []);
    vi.mocked(Math.random).mockRestore();
  });

  it("ends only once, after a timeout or when the next one begins", () => {
    startShare();
    startShare();
    expect(outcome).toEqual(["fail"]);
    advanceTime(31);
    expect(outcome).toEqual(["fail", "fail"]);
    expect(Share.isShare).toBe(false);
    startShare();
    Notifier.trigger(FrameEvent.FRAME_ON_HIDE);
    advanceTime(40);
    expect(outcome).toHaveLength(2);
    Notifier.trigger(FrameEvent.FRAME_ON_SHOW, {});
    advanceTime(16);
    expect(outcome.length).toBe(3);
    expect(Share.isShare).toBe(false);
  });

  it("can be followed by another one from its callback", () => {
    SystemInfo.checkShareCallBack = 1;
    startShare({ success: () => startShare() });
    getPostedShare(0).success();
    Share.handleSNSShare();
    expect(Share.isShare).toBe(true);
    expect(post).toHaveBeenCalledTimes(2);
    getPostedShare(0).success();
    Share.handleSNSShare();
    expect(outcome).toEqual(["fail"]);
  });

  it("that the app doesn't support is granted after a message", () => {
    canShare.mockReturnValue(false);
    startShare();
    expect(post.mock.calls).toEqual([]);
    expect(outcome).toEqual([]);
    tips.msgBox.mock.calls[0][0].callback();
    expect(outcome).toEqual(["success"]);
    expect(Share.isShare).toBe(false);
  });

  it("names its sender in the link, with a signature of the unencoded values", () => {
    Object.assign(SystemInfo, { sharePrefixSalt: "before", shareSuffixSalt: "behind" });
    startShare({ shareInfo: { serverId: 3 }, rewardKey: "gift" });
    const query = Object.fromEntries(new URLSearchParams(getPostedShare(0).query));
    expect(query).toMatchObject({
      serverId: "3",
      sharerId: "7",
      inviteName: "Ann & Bo",
      sharePointId: "p1",
      imageType: "s1",
      rewardKey: "gift",
    });
    expect(Share.checkShareToken(query)).toBe(true);
    expect(Share.checkShareToken({ ...query, sharerId: "8" })).toBe(false);
    expect(Share.checkShareToken("text")).toBeUndefined();
  });
});

it.each([
  [undefined, 28, 0],
  [{}, 28, 1],
  [{}, 1, 0],
])("with %o for friends, an invitation from scene %d is accepted %d times", (context, scene, times) => {
  vi.spyOn(core.SNSOpenRegion, "getOpenDataContext").mockReturnValue(context);
  const accept = vi.spyOn(core.SNSOpenRegion, "sendReciveInvite").mockReturnValue(undefined);
  Share.handleOrientQuery({ query: { shareMessageToFriendScene: scene } });
  expect(accept).toHaveBeenCalledTimes(times);
});

it("a share has the text for its occasion, or the default one", () => {
  SystemInfo.shareConfigs = {
    mine: [
      {
        sharePointId: "1",
        shareSchemeId: "2",
        shareContent: "Join #{userName} and #{userName}",
        sharePicUrl: "",
      },
    ],
  };
  Share.initConfig();
  const { title, funcType } = Share.getConfig("mine");
  expect(title).toBe("Join Ann & Bo and #{userName}");
  expect(funcType).toBe("mine");
  expect(Share.getConfig("other")).toMatchObject({ funcType: "default", title: "[有人@我]你相信光吗？" });
});
