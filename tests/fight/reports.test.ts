import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ClientBase } from "#scripts/battle/client/client_base";
import { ClientCallBack } from "#scripts/battle/client/client_callback";
import type { EFightInfo } from "#scripts/battle/definitions/fight_enum";
import { ESkillResult } from "#scripts/battle/definitions/skill_enum";
import { repeatWhile } from "#server/repeat_while";
import "#scripts/client_core/main";
import {
  AddStateInfo,
  AddUnitInfo,
  AttackDamageInfo,
  FieldBeginInfo,
  FightEndInfo,
  type FightInfo,
  HPChangeInfo,
  PropChangeInfo,
  RoleRun,
  ShowWords,
  UnitDeadInfo,
  UnitMoveInfo,
} from "#scripts/battle/definitions/fight_info";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GameEntity } from "#scripts/entity/game_entity";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager, type FightReport } from "#scripts/fight/fight_manager";
import { FightRealtimePlayer } from "#scripts/fight/fight_realtime_player";
import { FightReportPlayer } from "#scripts/fight/fight_report_player";
import { ReplayFight, replayFightUpdate } from "#scripts/fight/replay_fight";
import { AppConst } from "#scripts/protocol/app_const";
import "./hud";

const ARENA_STAGE_ID = 380101001;
const GUILD_BOSS_STAGE_ID = 370101001;
const HEAVEN_STAGE_ID = 390101001;
const WORLD_BOSS_STAGE_ID = 360100101;

/** Calls made by the replay, without the client ID. */
let reportedCalls: [name: string, ...details: unknown[]][];
const real = ClientCallBack.client_recall;

const createBeginInfo = (stage: number, at = 0) =>
  new FieldBeginInfo(at, { _fight_id: 8, _start_time: 0, _fight_duration: 90_000, _fight_state_id: stage });

const enter = (UnitID: number, corp: number, changes: object = {}, at = 0) =>
  new AddUnitInfo(at, {
    UnitID,
    Pos: 4,
    UnitSid: 19010000 + UnitID,
    props: createProps({ CorpId: corp, PlayerUid: 77, Hp: 50, HpProp: 80 }),
    ...changes,
  });

function createProps(values: object) {
  const props = Object.assign(new GameEntity.FightProps(), values);
  return props.MsgWriteAll();
}

const createEndInfo = (at: number) => new FightEndInfo(at, { CorpID: 1 });

function replay(...records: FightInfo[]) {
  const fight = new ReplayFight(records);
  repeatWhile(() => fight.playFightInfo());
  return fight;
}

beforeEach(() => {
  reportedCalls = [];
  ClientCallBack.client_recall = (name, client, ...details) => {
    reportedCalls.push(name === "RoleRun" ? [name, client] : [name, ...details]);
    return undefined;
  };
});

afterEach(() => {
  ClientCallBack.client_recall = real;
});

describe("a replay", () => {
  it("creates units that behave like those of the simulation", () => {
    const nobody = { props: createProps({ CorpId: 2, PlayerUid: 0, Hp: 1, HpProp: 1 }) };
    const { _units } = replay(
      enter(1, 1, { UnitRespossibility: 2, FashionId: 5 }),
      enter(2, 2, { ...nobody, RobotId: 9 }),
      enter(3, 2, nobody),
      enter(4, 1, { IsParnter: 1, OwnerID: 1, ParnterID: 3, ParnterIdx: 2 }),
    );
    const [first, robot, monster, pet] = _units.values();
    expect([first, robot, monster].map((unit) => [unit.isPlayer(), unit.isAssistor()])).toEqual([
      [true, true],
      [true, false],
      [false, false],
    ]);
    expect(first._move_dir).toBe(1);
    expect(monster._move_dir).toBe(-1);
    expect(first._props.HpProp).toBe(80);
    expect(first._fashionId).toBe(5);
    expect(pet._partner_id).toBe(3);
    expect(pet._partner_idx).toBe(2);
    expect(monster._partner_id).toBe(-1);
  });

  it("reports a hit and the reflected damage", () => {
    replay(
      new AttackDamageInfo(0, {
        AttackId: 5,
        StartTime: 0,
        SkillSid: 914001001,
        AttackerId: 1,
        ContextId: 0,
        TargetId: 2,
        StageId: 1,
        DamageSum: 900,
        RDamageSum: 800,
        DamageResult: 1,
        AttackState: 0,
        PantertId: -1,
        DamageBack: 250,
        SkinIdIdx: 0,
      }),
    );
    expect(reportedCalls).toEqual([
      ["AttackDamage", 5, 914001001, 1, 0, 2, 1, 900, 1, 0],
      ["AttackDamage", 5, 914001001, 2, 0, 1, 1, 250, ESkillResult.ESkillResult_BACK, 0],
    ]);
  });

  it("skips absent units and unknown records, and stops at the end of the fight", () => {
    const error = vi.spyOn(console, "error").mockReturnValue(undefined);
    const state = { UnitID: 1, StateID: 3, StateSID: 30, LeftTime: 500, SrcID: 2, SrcSkillID: 9, Overlap: 1 };
    const fight = replay(
      new UnitDeadInfo(0, { UnitID: 8 }),
      { _type: 99 as EFightInfo.EFightInfo_Result, _time_stamp: 0 },
      new HPChangeInfo(0, { UnitID: 8, Value: 5, FightLevel: 4, HPMax: 9 }),
      enter(1, 1),
      new AddStateInfo(0, { ...state, Remove: 1 }),
      new AddStateInfo(0, { ...state, Remove: 0 }),
      new RoleRun(0, { UnitID: 1, Speed: 3 }),
      createEndInfo(0),
      new ShowWords(0, { UnitID: 1, Content: "i18n_10416" }),
    );
    expect(reportedCalls.slice(1)).toEqual([
      ["AddState", 1, 3, 30, 500, 2, 9, 1],
      ["DelState", 1, 3, 30, 9],
      ["RoleRun", 10],
      ["fightEnd", 1],
    ]);
    expect(fight._fight_level).toBe(4);
    expect(error).toHaveBeenCalledTimes(1);
    error.mockRestore();
  });

  it("knows the destination of a unit whose speed changes on the way", () => {
    const { _units } = replay(
      enter(1, 1),
      new UnitMoveInfo(0, { UnitID: 1, Dir: 1, Speed: 2, CurPos: 4, EndPos: 16 }),
      new PropChangeInfo(0, { UnitID: 1, Name: "MoveSpeed", Value: 4 }),
    );
    expect(reportedCalls.slice(1)).toEqual([
      ["fightUnitMove", undefined, 1, 1, 0, 4, 16, 2],
      ["UnitChangeProp", _units.get(1), "MoveSpeed", 4],
    ]);
    expect(_units.get(1)).toMatchObject({ _cur_pos: 4, _end_pos: 16 });
  });

  it("runs by itself with the simulation's clock", () => {
    const events = ClientBase._global_event_manager;
    ClientBase._time_now = 50_000;
    const createSpeech = (at: number) => new ShowWords(at, { UnitID: 1, Content: `${at}` });
    const list = [
      createSpeech(100),
      createSpeech(100),
      ...Array.from({ length: 20_000 }, () => createSpeech(400)),
      createEndInfo(900),
    ];
    replayFightUpdate(new ReplayFight(list));
    expect(reportedCalls).toHaveLength(2);
    events.raiseExpireEvent(50_299);
    expect(reportedCalls).toHaveLength(2);
    events.raiseExpireEvent(50_300);
    expect(reportedCalls).toHaveLength(20_002);
    events.raiseExpireEvent(50_800);
    expect(reportedCalls.at(-1)).toEqual(["fightEnd", 1]);
  });
});

describe("the replay player", () => {
  const player = FightReportPlayer.instance;
  const step = (seconds: number) => player.onUpdate(seconds);
  const getNames = () =>
    reportedCalls.map(([name, ...details]) => (name === "ShowWords" ? details[1] : name));
  const createSpeech = (at: number) => new ShowWords(at, { UnitID: 1, Content: `${at}` });
  const play = (records: FightInfo[], changes: object = {}) =>
    player.play({ FightInfo: records as FightReport["FightInfo"], ...changes });

  afterEach(() => player.clear());

  it("plays the records before its current time, in order", () => {
    play([
      createBeginInfo(GUILD_BOSS_STAGE_ID, 1000),
      createSpeech(1000),
      createSpeech(1100),
      createSpeech(1101),
      createEndInfo(5000),
    ]);
    step(0.1);
    expect(getNames()).toEqual(["fightBegin", "1000"]);
    player.pause();
    step(1);
    player.resume();
    step(0.001);
    expect(getNames()).toEqual(["fightBegin", "1000", "1100"]);
  });

  it.each<[what: string, stage: number, more: object, scale: number]>([
    ["a duel", ARENA_STAGE_ID, {}, 0.3],
    ["a round of a journey", HEAVEN_STAGE_ID, {}, 1],
    ["the last round of a journey", HEAVEN_STAGE_ID, { lastTag: true }, 0.3],
    ["a guild's boss", GUILD_BOSS_STAGE_ID, {}, 1],
  ])("shows the end of %s at its own speed", (_, stage, changes, scale) => {
    play([createBeginInfo(stage), createEndInfo(10_000)], changes);
    step(9.5);
    expect(player.getTimeScale()).toBe(1);
    step(0.1);
    expect(player.getTimeScale()).toBe(scale);
    for (let i = 0; i < 20; i++) step(0.1);
    expect(player.getTimeScale()).toBe(1);
    expect(getNames()).toEqual(["fightBegin", "fightEnd"]);
  });

  it("restores the music of the main line", () => {
    const music = vi.spyOn(core.AudioHelper, "playMusic").mockReturnValue();
    const { MainFieldType, DungeonTypeLampId, ArenaPVPType } = AppConst;
    for (const id of [MainFieldType, DungeonTypeLampId, MainFieldType, ArenaPVPType, MainFieldType])
      (id === MainFieldType ? FightRealtimePlayer.instance : player).onBegin(1, id, ARENA_STAGE_ID, 1000);
    expect(music.mock.calls).toEqual([["sounds/dungeon_coin"], ["sounds/bg_music"]]);
    FightRealtimePlayer.instance.clear();
  });

  it("stops in the middle of a frame if something else is shown", () => {
    play([createBeginInfo(GUILD_BOSS_STAGE_ID), createSpeech(1), createSpeech(2), createEndInfo(3)]);
    ClientCallBack.client_recall = (name) => {
      reportedCalls.push([name]);
      if (reportedCalls.length === 2) player.clearUnits();
    };
    step(1);
    expect(reportedCalls).toHaveLength(2);
  });

  it("ends an incomplete replay, once", () => {
    const over = vi.spyOn(FightManager, "endReport").mockReturnValue(undefined);
    play([createBeginInfo(GUILD_BOSS_STAGE_ID), createSpeech(200)]);
    step(0.2);
    expect(over).not.toHaveBeenCalled();
    step(1);
    step(1);
    expect(over).toHaveBeenCalledOnce();
    over.mockRestore();
  });

  it("shows the health of units that enter a duel, but not of helpers and pets", () => {
    const listener = vi.fn();
    Notifier.listen(FightEventType.ARENA_PVP_HP_CHANGE, listener, listener);
    const pet = { IsParnter: 1, OwnerID: 1 };
    const { _units } = replay(enter(1, 2), enter(2, 2, { UnitRespossibility: 2 }), enter(3, 2, pet));
    player.onBegin(1, 8, ARENA_STAGE_ID, 1000);
    for (const unit of _units.values()) player.onAddUnit(1, unit);
    expect(listener.mock.calls).toEqual([[{ teamId: 1, hp: 50, maxHp: 80 }]]);
    Notifier.ignoreScope(listener);
  });

  it.each([
    ["duels", ARENA_STAGE_ID, 1, [[19010001, 1]]],
    ["the world boss", WORLD_BOSS_STAGE_ID, 0, [[19010001, 1]]],
    ["the guild's boss", GUILD_BOSS_STAGE_ID, 0, []],
  ])(
    "reports the units that enter and die in %s, as far as its screen needs them",
    (_, stage, entries, fallen) => {
      const listener = { entries: vi.fn(), fallen: vi.fn(), enemies: vi.fn() };
      Notifier.listen(FightEventType.ADD_ROLE, listener.entries, listener);
      Notifier.listen(FightEventType.ROLE_DEAD, listener.fallen, listener);
      Notifier.listen(FightEventType.ENEMY_DEAD, listener.enemies, listener);
      const unit = replay(enter(1, 2))._units.get(1);
      if (!unit) throw new Error("the replay has no unit 1");
      player.onBegin(1, 8, stage, 1000);
      player.onAddUnit(1, unit);
      player.onUnitDie(1, unit);
      expect(listener.entries).toHaveBeenCalledTimes(entries);
      expect(listener.fallen.mock.calls).toEqual(fallen);
      expect(listener.enemies.mock.calls).toEqual([]);
      Notifier.ignoreScope(listener);
    },
  );
});
