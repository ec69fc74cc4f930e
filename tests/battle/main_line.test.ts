import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { EFieldState } from "#scripts/battle/definitions/fight_enum";
import { EEventType } from "#scripts/battle/definitions/skill_enum";
import { FightField } from "#scripts/battle/field/fight_field";
import { MainLineFightField } from "#scripts/battle/field/main_line_fight_field";
import { createEventHandler, GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { createSkill } from "#scripts/battle/unit/hero";
import { AppConst } from "#scripts/protocol/app_const";
import {
  createPlayer,
  createStageRow,
  FightClock,
  GLOOP_IDS,
  getSideUnits,
  killUnit,
  MONSTER_IDS,
  prepareField,
  useStages,
} from "./field_fixture";

const [LEADER, SECOND, THIRD] = GLOOP_IDS;
const FIRST_STAGE = 1;
const NEXT_STAGE = 2;
const BOSS_STAGE = 5;
/** Passive skill whose shield lasts for the whole fight. */
const SHIELD_SKILL_ID = 913415001;

let clock: FightClock;
let field: MainLineFightField;

const getController = () => field._fight_controller as NonNullable<typeof field._fight_controller>;
const getLeader = () => getController()._unit as NonNullable<ReturnType<typeof getController>["_unit"]>;
const getSids = (corp: number) => getSideUnits(field, corp).map((unit) => unit._unit_sid);

beforeAll(() =>
  useStages([
    createStageRow(FIRST_STAGE, { ParentID: FIRST_STAGE, ATKPower: 3, HPPower: 2 }),
    createStageRow(NEXT_STAGE, { UnitIDs: "21001003", PosesX: "7", Refresh: -1, LastTime: 30 }),
    createStageRow(BOSS_STAGE, { BossFieldID: -1 }),
  ]),
);

beforeEach(() => {
  clock = new FightClock();
  field = new MainLineFightField(5, clock.manager);
  field._fight_id = AppConst.MainFieldType;
  const player = createPlayer([LEADER, 0, SECOND, THIRD], { attack: 0, hp: 1000, speed: 0 });
  field.initSubstituteUnitIds([LEADER, 0, SECOND, THIRD]);
  prepareField(field, player, FIRST_STAGE);
});

it("a stage creates its monsters with its own strength, and waits for the start", () => {
  const monsters = getSideUnits(field, 2);
  expect(monsters.map((unit) => [unit._unit_sid, unit._cur_pos])).toEqual([
    [MONSTER_IDS[0], 10],
    [MONSTER_IDS[1], 12],
  ]);
  expect(monsters.map((unit) => [unit._props.AttackValue, unit._props.Hp])).toEqual([
    [12, 40],
    [15, 32],
  ]);
  expect(monsters[0]._unit_controller?._controller_id).toBe(2);
  expect(getLeader()._cur_pos).toBe(2.5);
  expect(field._field_state).toEqual(EFieldState.EFieldState_Prepare);
  expect(field._fight_result).toBe(-1000);
});

it("the player's time bonus extends the time limit of a stage, if it has one", () => {
  Object.assign(getLeader()._player ?? {}, { FightTimeProp: { Value: 2000 } });
  const limits = [FIRST_STAGE, NEXT_STAGE].map((id) => {
    getController().initFieldController(id, getLeader());
    return field._fight_time_duration;
  });
  expect(limits).toEqual([-1000, 32_000]);
});

describe("a gloop that dies", () => {
  it("is replaced by the next in the line-up, at its position and with its cooldowns and kills", () => {
    field.nextFight();
    const fallen = getLeader();
    fallen._cur_pos = 7.5;
    fallen._kill_count = 3;
    fallen._skill_cooldowns.set(AppConst.PlayerNormalAttckId, 9999);
    const numbers: number[] = [];
    const event = new GameEvent(EEventType.EEventType_SubstituteGotoBattle, 1, 0);
    createEventHandler(field._event_manager, event, field, (_, { _event }) => {
      numbers.push(_event._context?.getInt32(0) ?? 0, _event._context?.getInt32(4) ?? 0);
    });
    expect(field._leaderId).toEqual(LEADER);
    expect(field.getCurrSubstitute()).toEqual([SECOND, THIRD]);
    expect(field.gotoBattleSubstitute(LEADER, fallen, fallen._player)).toBe(false);

    killUnit(field, fallen);
    expect(getSids(1)).toEqual([SECOND]);
    expect(field.getCurrSubstitute()).toEqual([THIRD]);
    expect(field._fight_result).toBe(-100);
    const { _cur_pos, _skill_cooldowns, _kill_count } = getLeader();
    expect(_cur_pos).toBe(7.5);
    expect(_skill_cooldowns.get(AppConst.PlayerNormalAttckId)).toBe(9999);
    expect(_kill_count).toBe(3);
    expect(clock.takeCalls("ChangeRole")).toEqual([[getLeader(), false]]);
    clock.run(100);
    expect(numbers).toEqual([getLeader()._unit_id, SECOND]);
  });

  it("loses the fight if there is no substitute, and stays dead", () => {
    field.nextFight();
    for (const _ of GLOOP_IDS) killUnit(field, getLeader());
    expect(field._fight_result).toBe(2);
    expect(field.hasSubstitute()).toBe(false);
    expect(getLeader()._props.Hp).toBe(0);
  });
});

describe("a message from the server", () => {
  const win = () => {
    field.nextFight();
    for (const unit of getSideUnits(field, 2)) killUnit(field, unit);
    clock.calls.length = 0;
  };

  it.each([
    { news: "about another stage", result: 1, from: NEXT_STAGE, to: BOSS_STAGE },
    { news: "with another result", result: 2, from: FIRST_STAGE, to: NEXT_STAGE },
  ])("$news changes nothing", ({ result, from, to }) => {
    win();
    getController().handleNotifyEndField(result, from, to);
    expect(getController()._cur_fight_controller_id).toBe(FIRST_STAGE);
    expect(clock.calls).toEqual([]);
  });

  it("after a login names the same stage: a running fight continues, a decided one starts again", () => {
    field.nextFight();
    getController().handleNotifyEndField(field._fight_result, FIRST_STAGE, FIRST_STAGE);
    expect(field._field_state).toBe(EFieldState.EFieldState_Running);
    win();
    getController().handleNotifyEndField(1, FIRST_STAGE, FIRST_STAGE);
    expect(field._field_state).toEqual(EFieldState.EFieldState_Prepare);
    expect(getSids(2)).toEqual(MONSTER_IDS);
  });

  it("leads to the next stage, where a surviving gloop continues", () => {
    field.nextFight();
    killUnit(field, getLeader());
    const second = getLeader();
    second.setHP(400);
    win();
    getController().handleNotifyEndField(1, FIRST_STAGE, NEXT_STAGE);
    expect(clock.calls.filter(([name]) => /Next|Prepare/.test(name))).toEqual([
      ["EnterNextFight", 1, 1, second, FIRST_STAGE, NEXT_STAGE],
      ["PrepareFight", 1, field, NEXT_STAGE],
    ]);
    expect(getSids(1)).toEqual([SECOND]);
    expect(getSids(2)).toEqual([21001003]);
    expect(getLeader()).toBe(second);
    expect(second._props.Hp).toBe(400);
    expect(field._fight_time_duration).toBe(30_000);
    expect(second._cur_pos).toBe(2.5);
  });

  it("leads to the boss during a fight, with the leader in front again", () => {
    field.nextFight();
    killUnit(field, getLeader());
    getController().handleNotifyEndField(1, FIRST_STAGE, BOSS_STAGE);
    expect(getSids(1)).toEqual([LEADER]);
    expect(field.getCurrSubstitute()).toEqual([SECOND, THIRD]);
    expect(getController()._isLoop).toBe(0);
    expect(field._controllers.size).toBe(3);
    expect(field._unit_counts).toEqual([1, 2]);
  });
});

it("a dead gloop without substitutes is revived for the next stage", () => {
  const single = new FightField(5, clock.manager);
  single._fight_id = AppConst.MainFieldType;
  prepareField(single, createPlayer([LEADER]), FIRST_STAGE).nextFight();
  killUnit(single, getSideUnits(single, 1)[0]);
  single._fight_controller?.handleNotifyEndField(2, FIRST_STAGE, FIRST_STAGE);
  const [revivedGloop] = getSideUnits(single, 1);
  expect(revivedGloop._unit_sid).toEqual(LEADER);
  expect(revivedGloop.isAlive()).toBe(true);
  expect(revivedGloop._unit_controller?._unit).toBe(revivedGloop);
  expect(single._fight_controller?._unit).toBe(revivedGloop);
});

it("a broken shield that lasts for the whole fight is only restored together with the gloops' health", () => {
  const SHIELD_STATE_ID = 911230001;
  getLeader().learnSkill(-1, createSkill(SHIELD_SKILL_ID, 1), 0);
  const shields = [FIRST_STAGE, NEXT_STAGE, BOSS_STAGE].map((stageId) => {
    getController().initFieldController(stageId, getLeader());
    field.nextFight();
    const count = getLeader()._unit_states.length;
    getLeader()._first_attack = 1;
    getLeader().removeSkillStateBySid(SHIELD_STATE_ID, 1, null);
    return count;
  });
  expect(shields).toEqual([1, 0, 1]);
});

it("a lasting shield is reported after its gloop has entered, so that the view can show it", () => {
  getLeader().learnSkill(-1, createSkill(SHIELD_SKILL_ID, 1), 0);
  field.nextFight();
  const names = clock.calls.map(([name]) => name);
  expect(names.lastIndexOf("ShowDmgHandler")).toBeGreaterThan(names.indexOf("AddUnit"));
});

it("an idle battle has the same result for the same seed", () => {
  const play = () => {
    const time = new FightClock();
    const battle = new MainLineFightField(77, time.manager);
    battle._fight_id = AppConst.MainFieldType;
    battle.initSubstituteUnitIds(GLOOP_IDS);
    prepareField(battle, createPlayer(GLOOP_IDS, { attack: 12, hp: 60, speed: 2 }), FIRST_STAGE).nextFight();
    time.run(60_000);
    const reports = time.calls.map((call) => call.filter((detail) => typeof detail !== "object").join(" "));
    return { reports, result: battle._fight_result, seed: battle._rand._rand_seed };
  };
  const first = play();
  expect(first.result).toBeGreaterThan(0);
  expect(first.reports.length).toBeGreaterThan(10);
  expect(play()).toEqual(first);
});
