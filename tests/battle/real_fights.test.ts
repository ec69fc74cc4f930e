import { afterAll, beforeAll, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { CommonBase } from "#scripts/battle/client/client_base";
import { ClientCallBack, createListener } from "#scripts/battle/client/client_callback";
import { ChampionShipFightField } from "#scripts/battle/field/champion_ship_fight_field";
import { FightField } from "#scripts/battle/field/fight_field";
import { MainLineFightField } from "#scripts/battle/field/main_line_fight_field";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { createHero, learnSkillsInEffect } from "#scripts/battle/unit/hero";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import type { Snapshot } from "#scripts/entity/tracked_object";
import { rebuildAccessors } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { fightReportLimit } from "#scripts/protocol/fight_report";
import { unpack } from "#scripts/protocol/message_pack";
import { loadTablesFromFolder } from "#server/load_tables";
import { sendRequest } from "../server/game/new_player";
import { createFighter, GLOOP_IDS } from "./fighter";

const { MainFieldType, TournamentType, GuildBossType, ArenaPVPType, CorpType } = AppConst;
const TICK_MS = 50;
const STUN_STATE_ID = 911201001;
const CRIT_STATE_ID = 911251001;
const RAGE_STATE_ID = 910014001;

beforeAll(() => rebuildAccessors(loadTablesFromFolder()));

let time: GameEventManager;
/** Wall clock, which runs along with the fights because the server checks how fast they follow each other. */
let wallClock = installFakeClock();
afterAll(() => wallClock.restore());

/** Results that the fights sent to the server. */
const checks: unknown[][] = [];
/** States that were applied to units. */
const states = new Set<unknown>();

beforeEach(() => startClock());

function startClock() {
  wallClock.restore();
  wallClock = installFakeClock();
  time = new GameEventManager();
  time._time_now = 1000;
  checks.length = 0;
  CommonBase.send2Server = (_player, _message, fields) => void checks.push(fields as unknown[]);
  ClientCallBack.client_recall = createListener({
    AddState: (_client, _unitId, _stateId, stateSid) => states.add(stateSid),
    CheckMd5: () => true,
  });
}

function startFight<Field extends FightField>(field: Field, kind: number, stage: number, record: GamePlayer) {
  field._fight_id = kind;
  const hero = createHero(field, GLOOP_IDS[0], record);
  if (!hero) throw new Error(`gloop ${GLOOP_IDS[0]} could not enter the fight`);
  field.createFieldController().initFieldController(stage, hero);
  return field;
}

/** Runs a fight until there is a result, for at most five minutes. */
function runFight(field: FightField) {
  field.nextFight();
  for (let passed = 0; field._fight_result < 0 && passed < 300_000; passed += TICK_MS) {
    time._time_now += TICK_MS;
    wallClock.advance(TICK_MS);
    time.raiseExpireEvent(time._time_now);
    time.handleEvents();
  }
  return field._fight_result;
}

/** Runs a hundred fights of the main line. After each one, the server decides which stage is next. */
function playMainLine(seed: number) {
  startClock();
  const player = createFighter(90);
  const { record } = player;
  const field = new MainLineFightField(seed, time);
  field.initSubstituteUnitIds(GLOOP_IDS);
  startFight(field, MainFieldType, record.CurProgress, record);
  const results: number[] = [];
  while (results.length < 100) {
    const stage = record.CurProgress;
    results.push(runFight(field));
    sendRequest(player, "FightDataCheck", {}, checks.at(-1));
    field._fight_controller?.handleNotifyEndField(field._fight_result, stage, record.CurProgress);
  }
  return { results, furthest: record.MaxProgress, sent: [...checks] };
}

it("a hundred stages have identical hits for the same seed, and other hits for another seed", () => {
  const first = playMainLine(42);
  expect(new Set(first.results)).toEqual(new Set([CorpType.Self, CorpType.Opposite]));
  expect(first.sent.length).toBe(100);
  // Skills have to take part, because normal hits alone would prove little.
  expect([...states]).toEqual(expect.arrayContaining([STUN_STATE_ID, CRIT_STATE_ID]));
  expect(playMainLine(42)).toEqual(first);
  expect(playMainLine(43).sent).not.toEqual(first.sent);
});

it.each<[kind: string, type: number, Field: typeof FightField, first: number, waves: number]>([
  ["a dungeon", AppConst.DungeonTypeBossRushId, FightField, 310101001, 5],
  ["the race", TournamentType, ChampionShipFightField, 350101001, 3],
])("%s leads from wave to wave", (_kind, type, Field, first, waves) => {
  const { record } = createFighter(50_000_000);
  const field = startFight(new Field(7, time), type, first, record);
  const leader = field._fight_controller?._unit;
  for (let wave = 0; wave < waves; wave++) {
    const stage = first + wave;
    expect(runFight(field)).toBe(CorpType.Self);
    expect(checks[wave].slice(0, 2)).toEqual([CorpType.Self, stage]);
    field._fight_controller?.handleNotifyEndField(CorpType.Self, stage, stage + 1);
  }
  expect(field._fight_controller?._unit).toBe(leader);
});

it("the race's monsters become stronger over time, so that no gloop can hold out forever", () => {
  const { record } = createFighter(6000);
  record.HpProp.BaseVal = 1e40;
  states.clear();
  const field = startFight(new ChampionShipFightField(7, time), TournamentType, 350101060, record);
  expect([...states]).not.toContain(RAGE_STATE_ID);
  expect(runFight(field)).toBe(CorpType.Opposite);
  expect([...states]).toContain(RAGE_STATE_ID);
});

it("a fight's records are sent with numbers as keys, like all records", () => {
  const { record } = createFighter(200000);
  runFight(startFight(new FightField(7, time), AppConst.DungeonTypeBossRushId, 310101001, record));
  const report = unpack(checks[0][5] as Uint8Array) as Record<string, unknown>;
  const hits = report[1] as Record<string, Uint8Array>[];
  expect(hits.length).toBeGreaterThan(0);
  for (const snapshot of [report[0], hits[0][1], report[2]] as Uint8Array[])
    expect(snapshot).toEqual(encodeSnapshot(unpack(snapshot) as Snapshot));
});

it("a fight against the guild's boss ends after a minute, and counts the health that the boss has lost", () => {
  const field = startFight(new FightField(7, time), GuildBossType, 370101001, createFighter(6000).record);
  const start = time._time_now;
  runFight(field);
  const [[result, stage, _kills, _coins, damage]] = checks;
  expect(result).toBe(CorpType.Self);
  expect(stage).toBe(370101001);
  expect(Math.round((time._time_now - start) / 1000)).toBe(60);
  expect(damage).toBeGreaterThan(1000);
});

it("the record of a long fight stays below its maximum size, and old attacks are dropped", () => {
  const { maxBytes } = fightReportLimit;
  fightReportLimit.maxBytes = 1000;
  const field = startFight(new FightField(7, time), GuildBossType, 370101001, createFighter(6000).record);
  runFight(field);
  fightReportLimit.maxBytes = maxBytes;
  const sent = checks[0][5] as Uint8Array;
  const { 0: first, 1: hits, 2: last } = unpack(sent) as Record<string, Uint8Array>;
  expect([first.length, hits.length, last.length].every((length) => length > 10)).toBe(true);
  expect(sent.length - first.length - last.length).toBeLessThan(1100);
  for (let attack = 0; attack < 10_100; attack++) field.createUnitAttack(null);
  expect(field._attacks.size).toBe(10_000);
});

/** Simulates a fight between two players, as the server does. */
function runDuel(ownStrength: number, otherStrength: number) {
  startClock();
  const field = new FightField(7, time);
  startFight(field, ArenaPVPType, 380101001, createFighter(ownStrength).record);
  const { record } = createFighter(otherStrength, 8);
  const rival = field.createFightUnit(field.createUnitController(), GLOOP_IDS[1], CorpType.Opposite, record);
  if (!rival) throw new Error(`gloop ${GLOOP_IDS[1]} could not enter the fight`);
  rival.setBornPos(CorpType.Opposite, 6.02);
  learnSkillsInEffect(rival, record);
  return { result: runFight(field), sent: [...checks] };
}

it("the stronger of two players wins, with an identical fight for the same seed", () => {
  const won = runDuel(3000, 30);
  expect(won.result).toBe(CorpType.Self);
  expect(runDuel(30, 3000).result).toBe(CorpType.Opposite);
  expect(runDuel(3000, 30)).toEqual(won);
});
