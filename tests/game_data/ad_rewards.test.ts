import { beforeEach, describe, expect, it, vi } from "vitest";
import { clock as device } from "#engine/clock";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { RewardedAdOptions } from "#scripts/client_core/phone/frame_rewarded_ad";
import type { ShareParams } from "#scripts/client_core/phone/share";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { sockets } from "../client_core/scripted_connections";
import { type OpenGame, openGame } from "../support/open_game";

/** Ad placement with a video. */
const VIDEO_AD_ID = 11;
/** Ad placement with a share. */
const SHARE_AD_ID = 175;
/** Ad placement without an ad or a reward, which the tests add to the table. */
const REWARDLESS_AD_ID = 9001;
/** Ad placement that doesn't exist. */
const UNKNOWN_AD_ID = 9002;

let game: OpenGame;
let record: GamePlayer;
/** Receives the game's requests to show an ad. */
const video = vi.fn();
/** Receives the game's requests to share something. */
const share = vi.fn();
const getShownVideo = () => video.mock.lastCall?.[0] as Required<RewardedAdOptions>;
const getShownShare = () => share.mock.lastCall?.[0] as Required<ShareParams>;

beforeEach(async () => {
  game = await openGame();
  record = new GameEntity.GamePlayer();
  await game.logIn(record);
  vi.spyOn(core.RewardedAdManager, "show").mockImplementation(video);
  vi.spyOn(core.Share, "start").mockImplementation(share);
  vi.spyOn(GALog, "ga").mockReturnValue(undefined);
  vi.clearAllMocks();
  SystemInfo.freedReceive = false;
  ButtonEventInterface.isFreeAdWeekOpen = false;
  ConfigLoad.ADSConfigData._cfgs[REWARDLESS_AD_ID] = {
    ID: REWARDLESS_AD_ID,
    name: "",
    coolTime: 0,
    ADSModel: 0,
    times: 0,
  };
});

/** Makes the server report that a placement was used: how often today, and how many milliseconds ago. */
async function reportUse(placement: number, DayTimes: number, ago: number) {
  const info = Object.assign(new GameEntity.ADSInfo(), { ADSType: placement, Times: 9, DayTimes });
  info.LastTime = device.now() - ago;
  record.ADSManager.ADSInfos.add(placement, info);
  await game.server.respond("SynData", { Buff: takeDelta(record) });
}

/** Taps the button of a placement. The returned list receives the outcome. */
function tap(placement: number, ...rest: [argument?: number, shareKey?: string, checkLimit?: boolean]) {
  const ended: unknown[][] = [];
  ButtonEventInterface.btnClickEvent(placement, ...rest).then(
    (response) => ended.push(["rewards", response?.Rewards]),
    (reason) => ended.push(["refused", reason]),
  );
  return ended;
}

const allow = (ADSType: number, result = true) => game.server.respond("ADSCheck", { ADSType, result });
const pay = (argument_1 = 0) => game.server.respond("ADSGetReward", { Rewards: { 11011001: 5 }, argument_1 });
const PAID_REWARDS = [["rewards", { 11011001: 5 }]];

describe("the button of a placement", () => {
  it("counts today's rewards and the time until the next one", async () => {
    const getStatus = () => ButtonEventInterface.getBtnAdStatus(VIDEO_AD_ID);
    expect(getStatus()).toEqual({ type: 1, cnt: 0, totalCnt: 0, maxCnt: 4, leftTime: 0, freeTag: false });
    const changed = vi.fn();
    Notifier.listen(GameEventType.ADSINFO_UPDATE, changed);
    await reportUse(VIDEO_AD_ID, 1, 60_000);
    expect(getStatus()).toMatchObject({ cnt: 1, totalCnt: 9 });
    expect(getStatus().leftTime / 60_000).toBeCloseTo(59);
    expect(changed.mock.calls).toEqual([
      [{ id: VIDEO_AD_ID, adsInfo: expect.objectContaining({ DayTimes: 1 }) }],
    ]);
    await reportUse(VIDEO_AD_ID, 1, 30 * TIME_ONE_HOUR_MSEC);
    expect(getStatus()).toMatchObject({ cnt: 0, leftTime: 0 });
    // The day of the ads ends with the daily reset, not at midnight.
    const night = ServerTime.getCurDayHoursTime(25).msec;
    game.clock.advance(night - ServerTime.getServerTimeMS());
    await reportUse(VIDEO_AD_ID, 1, 2 * TIME_ONE_HOUR_MSEC);
    expect(getStatus().cnt).toBe(1);
    game.clock.advance(3 * TIME_ONE_HOUR_MSEC);
    expect(getStatus().cnt).toBe(0);
    SystemInfo.adCrossDayCheck = 0;
    expect(getStatus().cnt).toBe(1);
  });

  it("has no limits without an ad model", () => {
    const none = { type: 0, cnt: -1, totalCnt: 0, maxCnt: -1, leftTime: 0 };
    for (const id of [REWARDLESS_AD_ID, UNKNOWN_AD_ID])
      expect(ButtonEventInterface.getBtnAdStatus(id)).toMatchObject(none);
  });
});

describe("a tap", () => {
  it("that the server refuses sends no further request", async () => {
    const endEvents = tap(VIDEO_AD_ID);
    await allow(VIDEO_AD_ID, false);
    expect(endEvents).toEqual([["refused", undefined]]);
    expect(game.server.takeRequests().map(({ name }) => name)).toEqual(["ADSCheck"]);
  });

  it.each([
    ["the operators grant all rewards", () => Object.assign(SystemInfo, { freedReceive: true })],
    ["the ad-free week lasts", () => Object.assign(ButtonEventInterface, { isFreeAdWeekOpen: true })],
  ])("claims without a video while %s", async (_why, begin) => {
    begin();
    const endEvents = tap(VIDEO_AD_ID, 7);
    await allow(VIDEO_AD_ID);
    await pay(7);
    expect(endEvents).toEqual(PAID_REWARDS);
    expect(video.mock.calls).toEqual([]);
    expect(game.server.takeRequests()).toMatchObject([
      { name: "ADSCheck" },
      { name: "ADSGetReward", argument_1: 7 },
    ]);
  });

  it.each<[end: (options: Required<RewardedAdOptions>) => void, reason?: string]>([
    [({ failed }) => failed(), "i18n_11854"],
    [({ error }) => error(1005), "广告组件有更新，请重启更新客户端"],
    [({ error }) => error(3), "i18n_12327"],
    [({ error }) => error(0), undefined],
  ])("ends with an error if the video fails: %s", async (end, reason) => {
    const endEvents = tap(VIDEO_AD_ID);
    await allow(VIDEO_AD_ID);
    end(getShownVideo());
    await game.play(0.1);
    expect(endEvents).toEqual([["refused", reason]]);
  });

  it("claims the reward after the video, as soon as there is a connection", async () => {
    const login = { isContentServer: false };
    const loginManager = core.subModules.get("LoginManager");
    core.subModules.set("LoginManager", login as object);
    const endEvents = tap(VIDEO_AD_ID);
    await allow(VIDEO_AD_ID);
    getShownVideo().success();
    await game.play(3);
    expect(game.server.takeRequests().map(({ name }) => name)).toEqual(["ADSCheck"]);
    login.isContentServer = true;
    await game.play(2);
    expect(game.server.takeRequests().map(({ name }) => name)).toEqual(["ADSGetReward"]);
    await pay();
    expect(endEvents).toEqual(PAID_REWARDS);
    core.subModules.set("LoginManager", loginManager as object);
  });

  it.each([
    ["repeats the claim if it wasn't received", 0, ["ADSGetReward"]],
    ["doesn't repeat the claim if it was paid", 1, []],
  ])("whose claim is lost with the connection %s", async (_what, paid, requestCount) => {
    tap(VIDEO_AD_ID);
    await allow(VIDEO_AD_ID);
    getShownVideo().success();
    await game.play(0.1);
    expect(game.server.takeRequests().map(({ name }) => name)).toEqual(["ADSCheck", "ADSGetReward"]);
    sockets.at(-1)?.end();
    record.ADSManager.ADSInfos.getOrCreate(VIDEO_AD_ID).Times = paid;
    await game.logIn(record);
    await game.play(3);
    expect(game.server.takeRequests("ADSGetReward").map(({ name }) => name)).toEqual(requestCount);
    // Without a response, the claim would be repeated again after the next test's login.
    await pay();
  });

  it("on a share is rewarded once a day", async () => {
    const first = tap(SHARE_AD_ID, 0, "key", true);
    await allow(SHARE_AD_ID);
    expect(getShownShare().shareKey).toBe("key");
    getShownShare().success();
    await game.play(0.1);
    await pay();
    expect(first).toEqual(PAID_REWARDS);
    await reportUse(SHARE_AD_ID, 1, 0);
    SystemInfo.freedReceive = true;
    game.server.takeRequests();
    const second = tap(SHARE_AD_ID, 0, "key", true);
    await game.play(0.1);
    getShownShare().success();
    await game.play(0.1);
    expect(second).toEqual([["rewards", undefined]]);
    expect(game.server.takeRequests()).toEqual([]);
    const third = tap(SHARE_AD_ID, 0, "key", true);
    await game.play(0.1);
    getShownShare().fail();
    await game.play(0.1);
    expect(third).toEqual([["refused", "i18n_12693"]]);
  });

  it("requests no reward if none is due, and reports an unknown placement", async () => {
    const gift = tap(REWARDLESS_AD_ID, 0, "", true);
    const unknown = tap(UNKNOWN_AD_ID);
    await allow(REWARDLESS_AD_ID);
    await allow(UNKNOWN_AD_ID);
    expect(gift).toEqual([["rewards", undefined]]);
    expect(unknown).toEqual([["refused", `id: ${UNKNOWN_AD_ID} is invalid!`]]);
    expect(game.server.takeRequests().map(({ name }) => name)).toEqual(["ADSCheck", "ADSCheck"]);
  });
});
