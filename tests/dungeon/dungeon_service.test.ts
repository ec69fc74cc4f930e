import { beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { AppConst } from "#scripts/protocol/app_const";
import { pack } from "#scripts/protocol/message_pack";
import { countItem, getOrCreateStack, pay } from "#server/game/bag";
import { COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { PACT_SCROLL_ID, VIP_EXPERIENCE_ID } from "../support/items";

const {
  DungeonTypeBossRushId: BOSS_RUSH_ID,
  DungeonTypeCoinId: COIN_CAVE_ID,
  DungeonTypeLampId: LAMP_DUNGEON_ID,
} = AppConst;
const BOSS_KEY_ID = 11021001;
const COIN_KEY_ID = 11021002;
const LAMP_KEY_ID = 11021004;
const CRYSTAL_ID = 11012001;
const KILL_QUEST_ID = 51001002;
const FIRST_BOSS_STAGE_ID = 310101001;
const SECOND_BOSS_STAGE_ID = 310101002;
const GUARD_STAGE_ID = 320101001;
const LAMP_BOSS_STAGE_ID = 340101001;

/** Level of attack and health that is enough for the coin cave's first level, but not for its second. */
const STRONG_LEVEL = 1000;

const fakeClock = installFakeClock();
let player: Player;
let fightCount = 0;

beforeEach(() => {
  player = createNewPlayer();
  const { AttackProp, HpProp, GameSimpleTaskManager: quests } = player.record;
  for (const prop of [AttackProp, HpProp]) prop.Level = STRONG_LEVEL;
  settle(player);
  quests.remove(51010001);
  quests.add(51010039, Object.assign(new GameEntity.GameSimpleTask(), { ID: 51010039 }));
});

/** Reports the result of a stage, as a client does. */
function reportStage(stage: number, level = 1, won = true, seed = ++fightCount, damage = 0) {
  fakeClock.advance(10_000);
  const begin = Object.assign(new GameEntity.FieldBeginInfo(), { FightLevel: level, RandomSeed: seed });
  const report = pack({ 0: encodeSnapshot(begin.MsgWriteAll()) });
  player.takePushes();
  const { Code } = sendRequest(player, "FightDataCheck", {}, [won ? 1 : 2, stage, 1, 0, damage, report]);
  return { Code, pushes: player.takePushes().length, run: player.serverState.dungeonRun };
}

const finishDungeon = (Id: number, Level = 1) => sendRequest(player, "DungeonFinish", { Id, Level });

it("grants one reward for a won run, which costs one ticket", () => {
  expect(finishDungeon(COIN_CAVE_ID).Code).toBeGreaterThan(0);
  expect(reportStage(GUARD_STAGE_ID)).toMatchObject({ Code: Code.Ok, pushes: 1 });
  expect(finishDungeon(COIN_CAVE_ID, 2).Code).toBeGreaterThan(0);
  const coins = countItem(player.record, COIN_ID);
  // The client requests the reward again because the first response was lost.
  for (let attempt = 0; attempt < 2; attempt++)
    expect(finishDungeon(COIN_CAVE_ID)).toEqual({ Code: Code.Ok, Update: { [COIN_ID]: 500_000 } });
  expect(countItem(player.record, COIN_ID)).toBe(coins + 500_000);
  const { DungeonMgr } = player.record;
  expect(DungeonMgr.Records.get(COIN_CAVE_ID)).toBe(2);
  expect(DungeonMgr.MaxRecords.get(COIN_CAVE_ID)).toBe(1);
  expect(countItem(player.record, COIN_KEY_ID)).toBe(1);

  // The player is too weak to have won this level.
  reportStage(GUARD_STAGE_ID, 2);
  expect(finishDungeon(COIN_CAVE_ID, 2).Code).toBeGreaterThan(0);
  expect(countItem(player.record, COIN_KEY_ID)).toBe(1);
});

it.each<[string, () => unknown]>([
  ["a level that is still closed", () => reportStage(FIRST_BOSS_STAGE_ID, 2)],
  ["a stage before the previous one is won", () => reportStage(SECOND_BOSS_STAGE_ID)],
  [
    "the next stage of another level",
    () => reportStage(FIRST_BOSS_STAGE_ID) && reportStage(SECOND_BOSS_STAGE_ID, 2),
  ],
  [
    "a run without a ticket",
    () => pay(player.record, [{ itemId: BOSS_KEY_ID, count: 2 }]) ?? reportStage(FIRST_BOSS_STAGE_ID),
  ],
])("refuses %s", (_what, claim) => {
  expect(claim()).toMatchObject({ Code: expect.any(Number), pushes: 0 });
  expect(finishDungeon(BOSS_RUSH_ID).Code).toBeGreaterThan(0);
});

it("refuses a repeated report again, and ignores impossible damage", () => {
  const { Code } = reportStage(SECOND_BOSS_STAGE_ID, 1, true, 55);
  expect(Code).toBeGreaterThan(0);
  expect(reportStage(SECOND_BOSS_STAGE_ID, 1, true, 55).Code).toEqual(Code);
  player.record.MaxProgress = 220601015;
  player.record.UgcManager.serverOpenTime = 0;
  const lamp = reportStage(LAMP_BOSS_STAGE_ID, 0, true, 56, 1e300).run?.level ?? 0;
  expect(lamp).toBeGreaterThan(0);
  expect(lamp).toBeLessThan(20);
});

it("counts killed enemies toward quests, as the client does", () => {
  const goal = Object.assign(new GameEntity.GameSimpleTask(), { ID: KILL_QUEST_ID });
  player.record.GameSimpleTaskManager.add(KILL_QUEST_ID, goal);
  reportStage(GUARD_STAGE_ID);
  expect(goal.count).toBe(1);
});

it("repeats its response to a report if the first one was lost", () => {
  const response = reportStage(FIRST_BOSS_STAGE_ID, 1, true, 77);
  expect(reportStage(FIRST_BOSS_STAGE_ID, 1, true, 77)).toEqual(response);
});

it("sweeps only cleared levels, and only for players with the pass", () => {
  const sweep = (Level: number, SweepCount: number) =>
    sendRequest(player, "DungeonSweep", { Id: COIN_CAVE_ID, Level, SweepCount }).Code;
  player.record.DungeonMgr.MaxRecords.add(COIN_CAVE_ID, 3);
  expect(sweep(3, 1)).toBeGreaterThan(0);
  player.record.PrivilegeMgr.add(3, Object.assign(new GameEntity.PrivilegeItem(), { ExpirtionTime: -1 }));
  sendRequest(player, "DungeonEnter", { Id: COIN_CAVE_ID });
  // The player has two tickets and two ads, enough for four sweeps.
  expect([sweep(4, 1), sweep(3, 0), sweep(3, 5)].every((code) => code > 0)).toBe(true);
  expect(sweep(3, 4)).toBe(Code.Ok);
  expect(countItem(player.record, COIN_KEY_ID)).toBe(0);
});

it("refills the tickets every day, and keeps those above the limit", () => {
  getOrCreateStack(player.record, BOSS_KEY_ID).Count = 1;
  getOrCreateStack(player.record, COIN_KEY_ID).Count = 9;
  fakeClock.advance(TIME_ONE_DAY_MSEC);
  sendRequest(player, "DungeonEnter", { Id: COIN_CAVE_ID });
  expect([BOSS_KEY_ID, COIN_KEY_ID].map((key) => countItem(player.record, key))).toEqual([2, 9]);
});

it("gives more tickets to players whose VIP level includes them", () => {
  getOrCreateStack(player.record, VIP_EXPERIENCE_ID).Count = 60_000;
  sendRequest(player, "DungeonEnter", { Id: COIN_CAVE_ID });
  fakeClock.advance(TIME_ONE_DAY_MSEC);
  sendRequest(player, "DungeonEnter", { Id: COIN_CAVE_ID });
  expect([BOSS_KEY_ID, COIN_KEY_ID].map((key) => countItem(player.record, key))).toEqual([3, 2]);
});

it("repeats the same lamp trial for the same ticket until its reward is claimed", () => {
  player.record.MaxProgress = 220601015;
  player.record.UgcManager.serverOpenTime = 0;
  const fight = () => sendRequest(player, "LampFightResult");
  const first = fight();
  const again = fight();
  expect(again).toEqual(first);
  expect(again.FightInfo, "the fight is not simulated again").toBe(first.FightInfo);
  expect(countItem(player.record, LAMP_KEY_ID)).toBe(1);
  expect(finishDungeon(LAMP_DUNGEON_ID, first.FightLevel).Code).toBe(Code.Ok);
  fight();
  expect(countItem(player.record, LAMP_KEY_ID)).toBe(0);
});

it("gives more for each health bar of the lamp's boss, and the most crystals for those above 80", () => {
  player.record.MaxProgress = 220601015;
  player.record.UgcManager.serverOpenTime = 0;
  getOrCreateStack(player.record, LAMP_KEY_ID).Count = 3;
  const getRewards = (level: number) => {
    sendRequest(player, "LampFightResult");
    Object.assign(player.serverState.dungeonRun ?? {}, { level });
    return finishDungeon(LAMP_DUNGEON_ID, level).Update;
  };
  expect([1, 80, 100].map(getRewards)).toEqual([
    { [PACT_SCROLL_ID]: 21, [CRYSTAL_ID]: 5 },
    { [PACT_SCROLL_ID]: 100, [CRYSTAL_ID]: 25 },
    { [PACT_SCROLL_ID]: 120, [CRYSTAL_ID]: 70 },
  ]);
});
