import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { survey } from "#server/game/account/surveys";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const FRAME_ID = 11141001;
const SEASON_FRAME_ID = 11141006;

let clock: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  clock = installFakeClock();
});
afterEach(() => clock.restore());

it("accepts each code once, and adds decorations to the player's collection", () => {
  const player = createNewPlayer();
  const redeem = (Code: unknown) => sendRequest(player, "CDK", { Code });
  expect(redeem("no such code").Code).toBe(5780);
  expect(redeem("__proto__").Code).toBe(5780);
  expect(redeem(7).Code).toBe(Code.IllegalParameter);
  expect(redeem(" dressup ")).toMatchObject({ Code: Code.Ok, Rewards: { [FRAME_ID]: 1 } });
  expect(redeem("DRESSUP").Code).toBe(5780);
  const { DecorateManager, BagManager } = player.record;
  expect([DecorateManager.Stats.get(FRAME_ID), BagManager.get(FRAME_ID)]).toMatchObject([
    { IsNew: 1, ExpireAt: 0 },
    undefined,
  ]);
  sendRequest(player, "ClickDecorate", { Id: FRAME_ID });
  expect(DecorateManager.Stats.get(FRAME_ID)?.IsNew).toBe(0);
});

it("rewards an answer to the current survey once", () => {
  const player = createNewPlayer();
  const respond = (Sid: string) =>
    sendRequest(player, "RoleQuestionnaire", { Sid, AppId: "1", PlatformName: "web" });
  expect(respond(survey.sid).Code, "no survey is running").toBe(Code.JustEnded);
  Object.assign(survey, { sid: "spring", url: "https://survey.example/spring", rewards: ["11011001:500"] });
  expect(respond("autumn").Code).toBe(Code.JustEnded);
  expect(respond("spring").Rewards).toEqual({ 11011001: 500 });
  expect(respond("spring").Code).toBe(Code.AlreadyClaimed);
});

it("lets players wear their decorations until these expire", async () => {
  const player = createNewPlayer();
  const { record } = player;
  const { getOrCreateStack } = await import("#server/game/bag");
  const use = (Id: number) => sendRequest(player, "UseDecorate", { Id }).Code;
  expect(use(SEASON_FRAME_ID)).toBe(Code.NotServed);
  expect(use(11141000)).toBe(Code.Ok);
  expect(use(11142000)).toBe(Code.Ok);
  expect(use(5)).toBe(Code.IllegalParameter);
  getOrCreateStack(record, SEASON_FRAME_ID).Count = 1;
  sendRequest(player, "VipFlag");
  expect(use(SEASON_FRAME_ID)).toBe(Code.Ok);
  expect(record.DecorateManager.UsingAvatar).toBe(SEASON_FRAME_ID);
  // The decoration expires in the middle of a day, while the player is online.
  for (const time of [30 * TIME_ONE_DAY_MSEC - TIME_ONE_MIN_MSEC, 2 * TIME_ONE_MIN_MSEC]) {
    clock.advance(time);
    sendRequest(player, "VipFlag");
  }
  expect(record.DecorateManager.UsingAvatar).toBe(0);
  expect(use(SEASON_FRAME_ID)).toBe(Code.NotServed);

  const wear = (GloopId: number) => sendRequest(player, "UseGloopAvatar", { GloopId }).Code;
  expect(wear(19010002)).toBe(Code.GloopNotOwned);
  expect(wear(19010001)).toBe(Code.Ok);
  expect(record.StringPropMgr.gloop_image).toBe("19010001");
});

it("stores which notifications players want", () => {
  const player = createNewPlayer();
  const { subscribeMgr } = player.record;
  const report = (Id: unknown, State: unknown) => sendRequest(player, "ReportSubscribe", { Id, State }).Code;
  expect(report(1, 1)).toBe(Code.Ok);
  expect(report(999, 1)).toBe(Code.IllegalParameter);
  expect(report(1, "yes")).toBe(Code.IllegalParameter);
  expect(subscribeMgr.get(1)).toMatchObject({ state: 1, lastPopup: expect.any(Number) });
  expect(sendRequest(player, "ReportSubscribeMulti", { Id: [2, 3], State: 1 }).Code).toBe(Code.Ok);
  expect(sendRequest(player, "ReportSubscribeMulti", { Id: 2, State: 1 }).Code).toBe(Code.IllegalParameter);
  report(2, 0);
  expect(subscribeMgr.values().map(({ state }) => state)).toEqual([1, 0, 1]);
});
