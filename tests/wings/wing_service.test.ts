import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { addGloop, getOrCreateStack, give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { MAGIC_FEATHER } from "../support/items";

const DOLLOP = 19010001;
const TONK = 19010002;
const LEAF = 11150001;
const EAGLE = 11150101;
const SENIOR = 11230001;
const LEAF_PIECE = 11151001;
const UNLOCK_STAGE = 220503105;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;

beforeEach(() => {
  clock = installFakeClock();
  seedRandom(1);
  player = createNewPlayer();
  player.record.MaxProgress = UNLOCK_STAGE + 1;
  // The server has been open for weeks.
  player.record.UgcManager.serverOpenTime = 0;
  addGloop(player.record, TONK);
});
afterEach(() => {
  clock.restore();
  seedRandom();
});

const request = (name: Parameters<typeof sendRequest>[1], claims = {}) => sendRequest(player, name, claims);

/** Returns which gloop wears which wings, after checking that both maps agree. */
function wornWings() {
  const { WingToGloop, GloopToWing } = player.record.WingsManager;
  const there = WingToGloop.keys().map((wing) => [Number(wing), WingToGloop.get(wing)]);
  expect(
    GloopToWing.keys()
      .map((gloop) => [GloopToWing.get(gloop), Number(gloop)])
      .sort(),
  ).toEqual(there.sort());
  return Object.fromEntries(there);
}

it("unlocks and upgrades wings with their fragments, by either of their IDs", () => {
  getOrCreateStack(player.record, LEAF_PIECE).Count = 45;
  expect(request("WingUpgrade", { WingId: 100 * LEAF })).toEqual({ Code: Code.Ok, IsUpgrade: 0 });
  const before = player.record.AttackProp.Value;
  expect(request("WingUpgrade", { WingId: LEAF })).toEqual({ Code: Code.Ok, IsUpgrade: 1 });
  expect(player.record.AttackProp.Value / before).toBeCloseTo(1.2 / 1.1);
  expect(request("WingUpgrade", { WingId: LEAF }).Code).toBe(Code.TooFewItems);
  expect(getOrCreateStack(player.record, LEAF_PIECE).Count).toBe(5);
  expect([1, 999].map((WingId) => request("WingUpgrade", { WingId }).Code)).toEqual([
    Code.IllegalParameter,
    Code.IllegalParameter,
  ]);
  const wing = player.record.WingsManager.Wings.get(LEAF);
  Object.assign(wing as object, { Level: 30 });
  expect(request("WingUpgrade", { WingId: LEAF }).Code).toBe(Code.HighestLevel);
});

it("lets each gloop wear one pair of wings, and each pair have one wearer", () => {
  give(
    player.record,
    [LEAF, EAGLE].map((itemId) => ({ itemId, count: 1 })),
  );
  request("WingWear", { WingId: 100 * LEAF + 1, GloopId: DOLLOP });
  request("WingWear", { WingId: 100 * EAGLE + 1, GloopId: TONK });
  expect(wornWings()).toEqual({ [LEAF]: DOLLOP, [EAGLE]: TONK });
  expect(player.record.GloopManager.get(TONK)).toMatchObject({ WingGroupId: EAGLE, SeniorWingId: 0 });
  // Dollop takes Tonk's wings, and takes off its own.
  request("WingReplace", { WingId: EAGLE, TargetGloopId: DOLLOP, OldGloopId: TONK });
  expect(wornWings()).toEqual({ [EAGLE]: DOLLOP });
  request("WingUnwear", { WingId: EAGLE });
  expect(wornWings()).toEqual({});
  expect(request("WingWear", { WingId: 11150002, GloopId: TONK }).Code).toBe(Code.IllegalParameter);
  expect(request("WingWear", { WingId: LEAF, GloopId: 19010099 }).Code).toBe(Code.GloopNotOwned);
});

it("turns wings into senior ones, which are upgraded with pieces from the bag", () => {
  const { WingsManager } = player.record;
  give(
    player.record,
    [LEAF, EAGLE, SENIOR].map((itemId) => ({ itemId, count: 1 })),
  );
  request("WingWear", { WingId: LEAF, GloopId: DOLLOP });
  expect(WingsManager.SeniorWings.get(SENIOR)).toMatchObject({ Level: 0, Count: 1 });
  expect(request("SeniorWingWear", { SeniorWingId: 100 * SENIOR + 1, TargetWingId: LEAF }).Code).toBe(
    Code.IllegalParameter,
  );
  expect(request("SeniorWingUpgrade", { SeniorWingId: 100 * SENIOR + 1 })).toEqual({
    Code: Code.Ok,
    NewLevel: 1,
  });
  expect(WingsManager.SeniorWings.get(SENIOR)).toMatchObject({ Level: 1, Count: 0 });
  expect(request("SeniorWingUpgrade", { SeniorWingId: SENIOR }).Code).toBe(Code.TooFewItems);

  request("SeniorWingWear", { SeniorWingId: 100 * SENIOR + 1, TargetWingId: 100 * LEAF + 1 });
  expect(player.record.GloopManager.get(DOLLOP)?.SeniorWingId).toBe(100 * SENIOR + 1);
  expect(request("SeniorWingWear", { SeniorWingId: SENIOR, TargetWingId: EAGLE })).toMatchObject({
    ExtraWingId: LEAF,
  });
  const joined = () => [
    WingsManager.SeniorWingToWing.get(SENIOR),
    WingsManager.WingToSeniorWing.keys().map(Number),
  ];
  expect(joined()).toEqual([EAGLE, [EAGLE]]);
  request("SeniorWingUnwear", { SeniorWingId: SENIOR });
  expect(joined()).toEqual([undefined, []]);
});

it("draws wings the first time and within each guarantee, and has a free single draw every day", () => {
  const { record } = player;
  const { WingsDraw, Wings } = record.WingsManager;
  const draw = (DrawCount: number) => request("WingDraw", { DrawCount });
  const { Rewards } = draw(1);
  expect([Rewards, Wings.keys().map(Number)]).toEqual([[[expect.any(Number), 1]], [Rewards[0][0]]]);
  expect(draw(1).Code).toBe(Code.TooFewItems);
  expect(draw(2).Code).toBe(Code.IllegalParameter);
  expect(WingsDraw.GuaranteeCount).toBe(0);
  getOrCreateStack(record, MAGIC_FEATHER).Count = 50;
  expect([draw(5).Rewards.length, getOrCreateStack(record, MAGIC_FEATHER).Count]).toEqual([5, 0]);
  getOrCreateStack(record, MAGIC_FEATHER).Count = 10;
  WingsDraw.GuaranteeCount = 99;
  const [[wing, count]] = draw(1).Rewards;
  expect([Wings.get(wing)?.Level, count, WingsDraw.GuaranteeCount]).toEqual([1, 1, 0]);
  clock.advance(24 * 3_600_000);
  expect(draw(1).Code).toBe(Code.Ok);
});

it("converts a second copy of wings into the fragments that unlock them", () => {
  give(player.record, [{ itemId: LEAF, count: 3 }]);
  expect([
    player.record.WingsManager.Wings.get(LEAF)?.Level,
    getOrCreateStack(player.record, LEAF_PIECE).Count,
  ]).toEqual([1, 40]);
});
