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
  expect([startNode(11), startNode(11), countItems(ORE_ID)]).toEqual([Code.Ok, Code.Wait, 800]);
  now += TIME_ONE_MIN_MSEC - 1;
  expect([open(), getRunningNodeId()]).toEqual([Code.Ok, 11]);
  now += 1;
  expect([open(), getRunningNodeId(), getStage(11)]).toEqual([Code.Ok, 0, 1]);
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
  expect([startNode(11), laboratory.CurResearchEndTime]).toEqual([Code.Ok, now + TIME_ONE_MIN_MSEC / 2]);
});

it("can be finished earlier with gems or an ad", () => {
  give(player.record, [{ itemId: ORE_ID, count: 100_000 }]);
  const gems = countItems(GEM_ID);
  expect([completeNow(11), startNode(11)]).toEqual([Code.NotServed, Code.Ok]);
  give(player.record, [{ itemId: GEM_ID, count: 1000 }]);
  expect([completeNow(21), completeNow(11), getStage(11)]).toEqual([Code.NotServed, Code.Ok, 1]);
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
  expect([completeNow(22), countItems(GEM_ID)]).toEqual([Code.Ok, gems + 800 - 340]);
  expect(startNode(21)).toBe(Code.Ok);
  shortenByAd(player.record);
  expect([getStage(21), getRunningNodeId()]).toEqual([1, 0]);
  expect(() => shortenByAd(player.record)).toThrow();
});
