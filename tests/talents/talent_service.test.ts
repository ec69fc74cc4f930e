import { beforeEach, expect, it } from "vitest";
import { getOrCreateStack, give } from "#server/game/bag";
import { BREAKTHROUGH_POINT_ID, GEM_ID, TALENT_POINT_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

let player: Player;
beforeEach(() => {
  player = createNewPlayer();
  player.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
});

const buy = (NodeId: unknown, Stage: unknown = 1) =>
  sendRequest(player, "MasteryEnhance", { NodeId, Stage }).Code;
const reset = (MasteryType: unknown) => sendRequest(player, "MasteryReset", { MasteryType }).Code;
const countItem = (itemId: number) => player.record.BagManager.get(itemId)?.Count ?? 0;
const getStage = (id: number) => player.record.MasteryManager.NodeStageMap.get(id);

it("sells one stage at a time, and each only once", () => {
  expect(buy(1011)).toBe(Code.TooFewItems);
  expect(getStage(1011)).toBeUndefined();
  give(player.record, [{ itemId: TALENT_POINT_ID, count: 100 }]);
  const attack = player.record.AttackProp.Value;
  expect(buy(1011)).toBe(Code.Ok);
  expect(buy(1011)).toBe(Code.Ok);
  expect(countItem(TALENT_POINT_ID)).toBe(99);
  expect(getStage(1011)).toBe(1);
  expect(player.record.AttackProp.Value).toBeCloseTo(attack * 1.04);
  // These requests are for a later stage, stage 0, an invalid ID, another server's tree, and a locked talent.
  expect(buy(1011, 3)).toBe(Code.IllegalParameter);
  expect(buy(1011, 0)).toBe(Code.IllegalParameter);
  expect(buy("x")).toBe(Code.IllegalParameter);
  expect(buy(11011)).toBe(Code.IllegalParameter);
  expect(buy(1021)).toBe(Code.Locked);
  for (let next = 2; next <= 5; next++) expect(buy(1011, next)).toBe(Code.Ok);
  expect(buy(1011, 6)).toBe(Code.HighestLevel);
  expect(buy(1021)).toBe(Code.Ok);
  expect(countItem(TALENT_POINT_ID)).toBe(94);
  expect(player.record.AttackProp.Value).toBeCloseTo(attack * 1.2);

  player.record.MaxProgress = 220103056;
  expect(buy(2011)).toBe(Code.Locked);
  expect(buy(1022)).toBe(Code.Ok);
});

it("requires a certain stage of a talent's parents", () => {
  give(player.record, [{ itemId: TALENT_POINT_ID, count: 1000 }]);
  const { NodeStageMap } = player.record.MasteryManager;
  NodeStageMap.add(1101, 20);
  NodeStageMap.add(1102, 19);
  expect(buy(1211)).toBe(Code.Locked);
  NodeStageMap.add(1102, 20);
  expect(buy(1211)).toBe(Code.Ok);
});

it("refunds the points of one tree for gems", () => {
  give(
    player.record,
    [TALENT_POINT_ID, BREAKTHROUGH_POINT_ID].map((itemId) => ({ itemId, count: 50 })),
  );
  expect(reset(1)).toBe(Code.NotServed);
  expect(reset(3)).toBe(Code.IllegalParameter);
  expect(reset("x")).toBe(Code.IllegalParameter);
  expect(buy(1011)).toBe(Code.Ok);
  expect(buy(1011, 2)).toBe(Code.Ok);
  expect(buy(2011)).toBe(Code.Ok);
  const attack = player.record.AttackProp.Value;
  getOrCreateStack(player.record, GEM_ID).Count = 9;
  expect(reset(1)).toBe(Code.TooFewItems);
  expect(getStage(1011)).toBe(2);
  getOrCreateStack(player.record, GEM_ID).Count = 10;
  expect(reset(1)).toBe(Code.Ok);
  expect(countItem(GEM_ID)).toBe(0);
  expect(countItem(TALENT_POINT_ID)).toBe(50);
  expect(getStage(1011)).toBeUndefined();
  expect(getStage(2011)).toBe(1);
  expect(player.record.AttackProp.Value).toBeLessThan(attack);
  expect(reset(1)).toBe(Code.NotServed);
  expect(countItem(TALENT_POINT_ID)).toBe(50);
});
