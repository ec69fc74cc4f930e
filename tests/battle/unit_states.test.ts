import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import type { FightUnit, SkillActionContext } from "#scripts/battle/definitions/battle_types";
import {
  EContextType,
  EControlFlag,
  EEventType,
  EStateImmuneType,
} from "#scripts/battle/definitions/skill_enum";
import { createEventHandler, GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { SkillActionContext as Context } from "#scripts/battle/skill_script/skill_context";
import { createStateRow, TestFight, useTables } from "./unit_fixture";

const PLAIN_STATE_ID = 901001;
const STACKING_STATE_ID = 902001;
const STUN_STATE_ID = 903001;
const IMMEDIATE_ROUNDS_ID = 904001;
const DELAYED_ROUNDS_ID = 905001;
const PUSH_STATE_ID = 906001;
const IMMUNITY_STATE_ID = 907001;
const ATTACK_STATE_ID = 908001;
const UNADDABLE_STATE_ID = 909001;
const COUNT_ROUND = "SetNum,1,(Ex((GetNum,1)+1))";
const RESIST_STEPS = 100_000;

let fight: TestFight;
let hero: FightUnit;
let enemy: FightUnit;
let context: SkillActionContext;
const addState = (stateId: number, seconds = 0, params?: number[]) =>
  enemy.addSkillState(stateId, context, 1, seconds, params);
const countRounds = () => enemy._props.NumberStorage.get(1) ?? 0;

beforeAll(() =>
  useTables({
    StateDataConfigData: [
      createStateRow(PLAIN_STATE_ID),
      createStateRow(STACKING_STATE_ID, { OverLapMax: 3 }),
      createStateRow(STUN_STATE_ID, {
        StateType: "ESkillStateType_Stun",
        ControlFlags: "EControlFlag_NotMove|EControlFlag_NotAttack",
        RemoveStateTypes: 2,
      }),
      createStateRow(IMMEDIATE_ROUNDS_ID, {
        DurationTime: 3,
        RoundTime: 1,
        RoundActions: COUNT_ROUND,
        RoundImmediately: 0,
      }),
      createStateRow(DELAYED_ROUNDS_ID, { DurationTime: 3, RoundTime: 1, RoundActions: COUNT_ROUND }),
      createStateRow(PUSH_STATE_ID, {
        DurationTime: 0.4,
        StateType: "ESkillStateType_Back",
        Effects: "BeatBack,2,2",
      }),
      createStateRow(IMMUNITY_STATE_ID, { ImmuneType: "EStateImmuneType_stun", OverLapMax: 99 }),
      createStateRow(ATTACK_STATE_ID, { Effects: "SkillEffect,AttackValue,-1,0.5,3" }),
      createStateRow(UNADDABLE_STATE_ID, { DurationTime: -1, OverLapMax: 0 }),
    ],
  }),
);

beforeEach(() => {
  fight = new TestFight();
  ({ hero, enemy } = fight);
  context = new Context();
  context.reset(fight.field, hero._unit_id, EContextType.EContextType_Skill, 913001001, enemy._unit_id);
});

describe("a state", () => {
  it("stuns its unit while it lasts, and knows its source", () => {
    enemy.beginMove(-1, 1);
    expect(addState(STUN_STATE_ID)).toMatchObject({ _source_id: hero._unit_id, _src_skill_sid: 913001001 });
    expect(enemy._is_move).toBe(0);
    expect(enemy.canDefaultAttack()).toBe(false);
    expect(enemy.canSkillAttack({ ID: 1 } as never)).toBe(true);
    fight.wait(9900);
    expect(enemy.canDefaultAttack()).toBe(false);
    fight.wait(100);
    expect(enemy.canDefaultAttack()).toBe(true);
    expect(enemy._unit_states.length).toBe(0);
  });

  it("changes the properties of its unit, and changes them back", () => {
    const getModifier = () => {
      const value = enemy._props.SkillValueManager.get(-9);
      return [value?.Per, value?.Abs];
    };
    const state = addState(ATTACK_STATE_ID);
    expect(getModifier()).toEqual([0.5, 3]);
    enemy.removeSkillState(state?._skill_state_id ?? 0, null);
    expect(getModifier()).toEqual([0, 0]);
  });

  it("pushes its unit back while it lasts", () => {
    addState(PUSH_STATE_ID);
    expect(enemy._cur_pos).toBe(10);
    expect(fight.clock.takeCalls("BeatBack")[0].slice(1, -1)).toEqual([enemy._unit_id, 1, 2, 400]);
  });

  it.each([
    { kind: "immediately", stateId: IMMEDIATE_ROUNDS_ID, first: 1, step: 100 },
    { kind: "after a delay", stateId: DELAYED_ROUNDS_ID, first: 0, step: 100 },
    { kind: "immediately, with late ticks", stateId: IMMEDIATE_ROUNDS_ID, first: 1, step: 116.7 },
    { kind: "after a delay, with late ticks", stateId: DELAYED_ROUNDS_ID, first: 0, step: 116.7 },
  ])("repeats its effect every second, the first time $kind", ({ stateId, first, step }) => {
    addState(stateId);
    expect(countRounds()).toBe(first);
    fight.wait(1500, step);
    expect(countRounds()).toBe(first + 1);
    fight.wait(1700, step);
    expect(countRounds()).toBe(3);
    expect(enemy._unit_states.length).toBe(0);
    fight.wait(3000, step);
    expect(countRounds()).toBe(3);
  });

  it("reports itself to the field", () => {
    const reportedStates: number[][] = [];
    const event = new GameEvent(EEventType.EEventType_AddState3, 0, 8);
    createEventHandler(fight.field._event_manager, event, null, (_owner, { _event }) => {
      reportedStates.push([0, 4, 8, 12].map((at) => _event._context?.getInt32(at) ?? -1));
    });
    addState(STUN_STATE_ID);
    fight.wait(100);
    expect(reportedStates).toEqual([[enemy._unit_id, 2, 8, hero._unit_id]]);
    const reported = fight.clock.takeCalls("AddState")[0];
    expect(reported).toEqual([1, enemy._unit_id, 1, STUN_STATE_ID, 10_000, hero._unit_id, 913001001, 1]);
  });
});

describe("applying a state", () => {
  it.each([
    { old: [3], next: [5], taken: true },
    { old: [5], next: [5], taken: false },
    { old: [7], next: [5], taken: false },
    { old: undefined, next: [5], taken: true },
    { old: [3], next: undefined, taken: false },
  ])("of strength $next replaces one of strength $old that can't stack: $taken", ({ old, next, taken }) => {
    const before = addState(PLAIN_STATE_ID, 0, old);
    const after = addState(PLAIN_STATE_ID, 0, next);
    expect(after !== undefined).toBe(taken);
    expect(enemy._unit_states).toEqual([after ?? before]);
  });

  it("stacks a state up to its limit, and keeps at most 33 states on a unit", () => {
    for (let i = 0; i < 4; i++) addState(STACKING_STATE_ID);
    expect(fight.clock.takeCalls("AddState").map((details) => details.at(-1))).toEqual([1, 2, 3]);
    expect(addState(UNADDABLE_STATE_ID)).toBeUndefined();
    const draw = vi.spyOn(fight.field._rand, "RandRange");
    const acceptedStates = Array.from({ length: 32 }, () => addState(IMMUNITY_STATE_ID)).filter(Boolean);
    expect(acceptedStates.length).toBe(30);
    expect(enemy._unit_states.length).toBe(33);
    expect(draw).toHaveBeenCalledTimes(32);
  });

  it.each([
    { roll: 59_999, taken: false },
    { roll: 60_000, taken: true },
  ])("with a roll of $roll succeeds against a resistance of 0.6: $taken", ({ roll, taken }) => {
    const draw = vi.spyOn(fight.field._rand, "RandRange").mockReturnValue(roll);
    Object.assign(enemy._props, { AntiStunProp: 0.4, AntiAllStateTypeProp: 0.2 });
    expect(addState(STUN_STATE_ID) !== undefined).toBe(taken);
    expect(addState(PLAIN_STATE_ID)).toBeDefined();
    expect(draw.mock.calls).toEqual([
      [1, RESIST_STEPS],
      [1, RESIST_STEPS],
    ]);
  });

  it("fails on an immune unit, and says so unless that is disabled", () => {
    const shield = addState(IMMUNITY_STATE_ID);
    expect(enemy.checkImmuneFlag(EStateImmuneType.EStateImmuneType_stun)).toBe(true);
    expect(addState(STUN_STATE_ID)).toBeUndefined();
    enemy._show_immune_words = false;
    expect(addState(STUN_STATE_ID)).toBeUndefined();
    expect(fight.clock.takeCalls("ShowWords")).toEqual([
      [1, enemy._unit_id, "i18n_10416", enemy._fight_field],
    ]);
    enemy.removeSkillState(shield?._skill_state_id ?? 0, null);
    expect(addState(STUN_STATE_ID)).toBeDefined();
  });
});

it.each([
  { seconds: 0, shortened: 0, lasts: 10_000 },
  { seconds: 2, shortened: 0.25, lasts: 1500 },
  { seconds: 2, shortened: 0.9, lasts: 600 },
  { seconds: -1, shortened: 0.9, lasts: -1 },
])("a stun of $seconds seconds shortened by $shortened lasts $lasts ms", ({ seconds, shortened, lasts }) => {
  enemy._props.StunDurantionProp = shortened;
  const end = addState(STUN_STATE_ID, seconds)?._state_end_time ?? 0;
  expect(lasts < 0 ? end : end - fight.clock.now).toBeCloseTo(lasts);
});

it("states can be removed by ID, group or type, the oldest first", () => {
  for (const stateId of [
    STACKING_STATE_ID,
    STUN_STATE_ID,
    STACKING_STATE_ID,
    ATTACK_STATE_ID,
    STACKING_STATE_ID,
  ])
    addState(stateId);
  const getRemainingStates = () => enemy._unit_states.map(({ _skill_state_id }) => _skill_state_id);
  enemy.removeSkillStateBySid(STACKING_STATE_ID, 1, null);
  expect(getRemainingStates()).toEqual([2, 3, 4, 5]);
  enemy.removeSkillStateByDispelType(2, 9, null);
  expect(getRemainingStates()).toEqual([3, 4, 5]);
  enemy.removeSkillStateByGroup(Math.floor(ATTACK_STATE_ID / 1000), null);
  expect(getRemainingStates()).toEqual([3, 5]);
  enemy.removeSkillStateByType(64, 1, null);
  expect(getRemainingStates()).toEqual([5]);
  fight.clock.takeCalls("DelState");
  enemy.closeStates();
  expect(getRemainingStates()).toEqual([]);
  expect(fight.clock.takeCalls("DelState").length).toBe(1);
});

it("a flag stays until all its holders have released it, a hundred at most", () => {
  const { EControlFlag_NotBuff: flag } = EControlFlag;
  const flagCounts = Array.from({ length: 101 }, () => hero.refControlFlag(flag));
  expect(flagCounts.lastIndexOf(true)).toBe(99);
  for (let i = 0; i < 99; i++) hero.unrefControlFlag(flag);
  expect(hero.checkControlFlag(flag)).toBe(true);
  expect(hero.addSkillState(PLAIN_STATE_ID, null, 1, 0)).toBeUndefined();
  for (let i = 0; i < 3; i++) hero.unrefControlFlag(flag);
  expect(hero.checkControlFlag(flag)).toBe(false);
  expect(hero.refControlFlag(flag)).toBe(true);
});
