import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { FightField } from "#scripts/battle/field/fight_field";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { FightUnit } from "#scripts/battle/unit/fight_unit";
import { TIME_ONE_HOUR_MSEC, TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { give } from "#server/game/bag";
import { shortenByAd } from "#server/game/growth/research";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { ORE_ID } from "../support/items";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

let player: Player;
let now: number;
beforeEach(() => {
  now = clock.now();
  vi.spyOn(clock, "now").mockImplementation(() => now);
  player = createNewPlayer();
  player.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  return () => vi.restoreAllMocks();
});

const startNode = (NodeId: unknown, Stage = 1) =>
  sendRequest(player, "ResearchNodeEnhance", { NodeId, Stage }).Code;
const completeNow = (NodeId: number) => sendRequest(player, "ResearchCompleteNow", { NodeId }).Code;
const open = () => sendRequest(player, "ResearchCenterOpen").Code;
const countItems = (itemId: number) => player.record.BagManager.get(itemId)?.Count ?? 0;
const getRunningNodeId = () => player.record.ResearchManager.CurResearchNodeId;
const getStage = (id: number) => player.record.ResearchManager.UnlockedNodes.get(id)?.Stage;

it("researches one stage at a time, in the order of the tree", () => {
  expect(startNode(11)).toBe(Code.TooFewItems);
  give(player.record, [{ itemId: ORE_ID, count: 1000 }]);
  expect(startNode(21)).toBe(Code.Locked);
  expect(startNode(11, 2)).toBe(Code.NotServed);
  expect(startNode("x")).toBe(Code.IllegalParameter);
  expect(startNode(5)).toBe(Code.IllegalParameter);
  const attack = player.record.AttackProp.Value;
  expect(startNode(11)).toBe(Code.Ok);
  expect(startNode(11)).toBe(Code.Wait);
  expect(countItems(ORE_ID)).toBe(800);
  now += TIME_ONE_MIN_MSEC - 1;
  expect(open()).toBe(Code.Ok);
  expect(getRunningNodeId()).toBe(11);
  now += 1;
  expect(open()).toBe(Code.Ok);
  expect(getRunningNodeId()).toBe(0);
  expect(getStage(11)).toBe(1);
  expect(player.record.AttackProp.Value).toBeCloseTo(attack * 1.3);
  const gloop = new FightUnit(new FightField(1, new GameEventManager()));
  const attackInFight = gloop.calcFightPropValueByLocal("AttackProp", player.record, FIRST_GLOOP_ID);
  expect(attackInFight).toBeCloseTo(attack * 1.3);
  expect(startNode(11)).toBe(Code.NotServed);
  expect(startNode(11, 2)).toBe(Code.HighestLevel);
  expect(startNode(22)).toBe(Code.Ok);
});

it("takes half the time at twice the speed", () => {
  const { ResearchManager: laboratory } = player.record;
  laboratory.UnlockedNodes.add(51, Object.assign(new GameEntity.ResearchNode(), { NodeId: 51, Stage: 5 }));
  give(player.record, [{ itemId: ORE_ID, count: 200 }]);
  expect(startNode(11)).toBe(Code.Ok);
  expect(laboratory.CurResearchEndTime).toEqual(now + TIME_ONE_MIN_MSEC / 2);
});

it("can be finished earlier with gems or an ad", () => {
  give(player.record, [{ itemId: ORE_ID, count: 100_000 }]);
  const gems = countItems(GEM_ID);
  expect(completeNow(11)).toBe(Code.NotServed);
  expect(startNode(11)).toBe(Code.Ok);
  give(player.record, [{ itemId: GEM_ID, count: 1000 }]);
  expect(completeNow(21)).toBe(Code.NotServed);
  expect(completeNow(11)).toBe(Code.Ok);
  expect(getStage(11)).toBe(1);
  expect(countItems(GEM_ID)).toBe(gems + 800);

  // The fifth stage takes 64 minutes.
  for (let next = 1; next <= 4; next++) {
    startNode(22, next);
    now += TIME_ONE_HOUR_MSEC;
    open();
  }
  expect(startNode(22, 5)).toBe(Code.Ok);
  shortenByAd(player.record);
  now += 1;
  expect(completeNow(22)).toBe(Code.Ok);
  expect(countItems(GEM_ID)).toEqual(gems + 800 - 340);
  expect(startNode(21)).toBe(Code.Ok);
  shortenByAd(player.record);
  expect(getStage(21)).toBe(1);
  expect(getRunningNodeId()).toBe(0);
  expect(() => shortenByAd(player.record)).toThrow();
});
