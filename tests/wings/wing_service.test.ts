import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { addGloop, getOrCreateStack, give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { MAGIC_FEATHER_ID } from "../support/items";

const DOLLOP_ID = 19010001;
const TONK_ID = 19010002;
const LEAF_ID = 11150001;
const EAGLE_ID = 11150101;
const SENIOR_WING_ID = 11230001;
const LEAF_FRAGMENT_ID = 11151001;
const UNLOCK_STAGE_ID = 220503105;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;

beforeEach(() => {
  clock = installFakeClock();
  seedRandom(1);
  player = createNewPlayer();
  player.record.MaxProgress = UNLOCK_STAGE_ID + 1;
  // The server has been open for weeks.
  player.record.UgcManager.serverOpenTime = 0;
  addGloop(player.record, TONK_ID);
});
afterEach(() => {
  clock.restore();
  seedRandom();
});

const request = (name: Parameters<typeof sendRequest>[1], claims = {}) => sendRequest(player, name, claims);

/** Returns which gloop wears which wings, after checking that both maps agree. */
function getWornWings() {
  const { WingToGloop, GloopToWing } = player.record.WingsManager;
  const gloopByWing = WingToGloop.keys().map((wing) => [Number(wing), WingToGloop.get(wing)]);
  expect(
    GloopToWing.keys()
      .map((gloop) => [GloopToWing.get(gloop), Number(gloop)])
      .sort(),
  ).toEqual(gloopByWing.sort());
  return Object.fromEntries(gloopByWing);
}

it("unlocks and upgrades wings with their fragments, by either of their IDs", () => {
  getOrCreateStack(player.record, LEAF_FRAGMENT_ID).Count = 45;
  expect(request("WingUpgrade", { WingId: 100 * LEAF_ID })).toEqual({ Code: Code.Ok, IsUpgrade: 0 });
  const before = player.record.AttackProp.Value;
  expect(request("WingUpgrade", { WingId: LEAF_ID })).toEqual({ Code: Code.Ok, IsUpgrade: 1 });
  expect(player.record.AttackProp.Value / before).toBeCloseTo(1.2 / 1.1);
  expect(request("WingUpgrade", { WingId: LEAF_ID }).Code).toBe(Code.TooFewItems);
  expect(getOrCreateStack(player.record, LEAF_FRAGMENT_ID).Count).toBe(5);
  expect([1, 999].map((WingId) => request("WingUpgrade", { WingId }).Code)).toEqual([
    Code.IllegalParameter,
    Code.IllegalParameter,
  ]);
  const wing = player.record.WingsManager.Wings.get(LEAF_ID);
  Object.assign(wing as object, { Level: 30 });
  expect(request("WingUpgrade", { WingId: LEAF_ID }).Code).toBe(Code.HighestLevel);
});

it("lets each gloop wear one pair of wings, and each pair have one wearer", () => {
  give(
    player.record,
    [LEAF_ID, EAGLE_ID].map((itemId) => ({ itemId, count: 1 })),
  );
  request("WingWear", { WingId: 100 * LEAF_ID + 1, GloopId: DOLLOP_ID });
  request("WingWear", { WingId: 100 * EAGLE_ID + 1, GloopId: TONK_ID });
  expect(getWornWings()).toEqual({ [LEAF_ID]: DOLLOP_ID, [EAGLE_ID]: TONK_ID });
  expect(player.record.GloopManager.get(TONK_ID)).toMatchObject({ WingGroupId: EAGLE_ID, SeniorWingId: 0 });
  // Dollop takes Tonk's wings, and takes off its own.
  request("WingReplace", { WingId: EAGLE_ID, TargetGloopId: DOLLOP_ID, OldGloopId: TONK_ID });
  expect(getWornWings()).toEqual({ [EAGLE_ID]: DOLLOP_ID });
  request("WingUnwear", { WingId: EAGLE_ID });
  expect(getWornWings()).toEqual({});
  expect(request("WingWear", { WingId: 11150002, GloopId: TONK_ID }).Code).toBe(Code.IllegalParameter);
  expect(request("WingWear", { WingId: LEAF_ID, GloopId: 19010099 }).Code).toBe(Code.GloopNotOwned);
});

it("turns wings into senior ones, which are upgraded with pieces from the bag", () => {
  const { WingsManager } = player.record;
  give(
    player.record,
    [LEAF_ID, EAGLE_ID, SENIOR_WING_ID].map((itemId) => ({ itemId, count: 1 })),
  );
  request("WingWear", { WingId: LEAF_ID, GloopId: DOLLOP_ID });
  expect(WingsManager.SeniorWings.get(SENIOR_WING_ID)).toMatchObject({ Level: 0, Count: 1 });
  expect(
    request("SeniorWingWear", { SeniorWingId: 100 * SENIOR_WING_ID + 1, TargetWingId: LEAF_ID }).Code,
  ).toBe(Code.IllegalParameter);
  expect(request("SeniorWingUpgrade", { SeniorWingId: 100 * SENIOR_WING_ID + 1 })).toEqual({
    Code: Code.Ok,
    NewLevel: 1,
  });
  expect(WingsManager.SeniorWings.get(SENIOR_WING_ID)).toMatchObject({ Level: 1, Count: 0 });
  expect(request("SeniorWingUpgrade", { SeniorWingId: SENIOR_WING_ID }).Code).toBe(Code.TooFewItems);

  request("SeniorWingWear", { SeniorWingId: 100 * SENIOR_WING_ID + 1, TargetWingId: 100 * LEAF_ID + 1 });
  expect(player.record.GloopManager.get(DOLLOP_ID)?.SeniorWingId).toBe(100 * SENIOR_WING_ID + 1);
  expect(request("SeniorWingWear", { SeniorWingId: SENIOR_WING_ID, TargetWingId: EAGLE_ID })).toMatchObject({
    ExtraWingId: LEAF_ID,
  });
  const getSeniorLinks = () => [
    WingsManager.SeniorWingToWing.get(SENIOR_WING_ID),
    WingsManager.WingToSeniorWing.keys().map(Number),
  ];
  expect(getSeniorLinks()).toEqual([EAGLE_ID, [EAGLE_ID]]);
  request("SeniorWingUnwear", { SeniorWingId: SENIOR_WING_ID });
  expect(getSeniorLinks()).toEqual([undefined, []]);
});

it("draws wings the first time and within each guarantee, and has a free single draw every day", () => {
  const { record } = player;
  const { WingsDraw, Wings } = record.WingsManager;
  const draw = (DrawCount: number) => request("WingDraw", { DrawCount });
  const { Rewards } = draw(1);
  expect(Rewards).toEqual([[expect.any(Number), 1]]);
  expect(Wings.keys().map(Number)).toEqual([Rewards[0][0]]);
  expect(draw(1).Code).toBe(Code.TooFewItems);
  expect(draw(2).Code).toBe(Code.IllegalParameter);
  expect(WingsDraw.GuaranteeCount).toBe(0);
  getOrCreateStack(record, MAGIC_FEATHER_ID).Count = 50;
  expect(draw(5).Rewards.length).toBe(5);
  expect(getOrCreateStack(record, MAGIC_FEATHER_ID).Count).toBe(0);
  getOrCreateStack(record, MAGIC_FEATHER_ID).Count = 10;
  WingsDraw.GuaranteeCount = 99;
  const [[wing, count]] = draw(1).Rewards;
  expect(Wings.get(wing)?.Level).toBe(1);
  expect(count).toBe(1);
  expect(WingsDraw.GuaranteeCount).toBe(0);
  clock.advance(24 * 3_600_000);
  expect(draw(1).Code).toBe(Code.Ok);
});

it("converts a second copy of wings into the fragments that unlock them", () => {
  give(player.record, [{ itemId: LEAF_ID, count: 3 }]);
  expect(player.record.WingsManager.Wings.get(LEAF_ID)?.Level).toBe(1);
  expect(getOrCreateStack(player.record, LEAF_FRAGMENT_ID).Count).toBe(40);
});
