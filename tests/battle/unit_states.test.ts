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
import { stateRow, TestFight, useTables } from "./unit_fixture";

const PLAIN = 901001;
const PILED = 902001;
const STUN = 903001;
const BURN_NOW = 904001;
const BURN_LATER = 905001;
const PUSH = 906001;
const SHIELD = 907001;
const RAGE = 908001;
const ENDLESS = 909001;
const COUNT_ROUND = "SetNum,1,(Ex((GetNum,1)+1))";
const RESIST_STEPS = 100_000;

let bout: TestFight;
let hero: FightUnit;
let foe: FightUnit;
let context: SkillActionContext;
const add = (stateId: number, seconds = 0, params?: number[]) =>
  foe.addSkillState(stateId, context, 1, seconds, params);
const rounds = () => foe._props.NumberStorage.get(1) ?? 0;

beforeAll(() =>
  useTables({
    StateDataConfigData: [
      stateRow(PLAIN),
      stateRow(PILED, { OverLapMax: 3 }),
      stateRow(STUN, {
        StateType: "ESkillStateType_Stun",
        ControlFlags: "EControlFlag_NotMove|EControlFlag_NotAttack",
        RemoveStateTypes: 2,
      }),
      stateRow(BURN_NOW, { DurationTime: 3, RoundTime: 1, RoundActions: COUNT_ROUND, RoundImmediately: 0 }),
      stateRow(BURN_LATER, { DurationTime: 3, RoundTime: 1, RoundActions: COUNT_ROUND }),
      stateRow(PUSH, { DurationTime: 0.4, StateType: "ESkillStateType_Back", Effects: "BeatBack,2,2" }),
      stateRow(SHIELD, { ImmuneType: "EStateImmuneType_stun", OverLapMax: 99 }),
      stateRow(RAGE, { Effects: "SkillEffect,AttackValue,-1,0.5,3" }),
      stateRow(ENDLESS, { DurationTime: -1, OverLapMax: 0 }),
    ],
  }),
);

beforeEach(() => {
  bout = new TestFight();
  ({ hero, enemy: foe } = bout);
  context = new Context();
  context.reset(bout.field, hero._unit_id, EContextType.EContextType_Skill, 913001001, foe._unit_id);
});

describe("a state", () => {
  it("stuns its unit while it lasts, and knows its source", () => {
    foe.beginMove(-1, 1);
    expect(add(STUN)).toMatchObject({ _source_id: hero._unit_id, _src_skill_sid: 913001001 });
    expect([foe._is_move, foe.canDefaultAttack(), foe.canSkillAttack({ ID: 1 } as never)]).toEqual([
      0,
      false,
      true,
    ]);
    bout.wait(9900);
    expect(foe.canDefaultAttack()).toBe(false);
    bout.wait(100);
    expect([foe.canDefaultAttack(), foe._unit_states.length]).toEqual([true, 0]);
  });

  it("changes the properties of its unit, and changes them back", () => {
    const change = () => {
      const value = foe._props.SkillValueManager.get(-9);
      return [value?.Per, value?.Abs];
    };
    const state = add(RAGE);
    expect(change()).toEqual([0.5, 3]);
    foe.removeSkillState(state?._skill_state_id ?? 0, null);
    expect(change()).toEqual([0, 0]);
  });

  it("pushes its unit back while it lasts", () => {
    add(PUSH);
    expect(foe._cur_pos).toBe(10);
    expect(bout.clock.takeCalls("BeatBack")[0].slice(1, -1)).toEqual([foe._unit_id, 1, 2, 400]);
  });

  it.each([
    { kind: "immediately", stateId: BURN_NOW, first: 1, step: 100 },
    { kind: "after a delay", stateId: BURN_LATER, first: 0, step: 100 },
    { kind: "immediately, with late ticks", stateId: BURN_NOW, first: 1, step: 116.7 },
    { kind: "after a delay, with late ticks", stateId: BURN_LATER, first: 0, step: 116.7 },
  ])("has a round every second, the first one $kind", ({ stateId, first, step }) => {
    add(stateId);
    expect(rounds()).toBe(first);
    bout.wait(1500, step);
    expect(rounds()).toBe(first + 1);
    bout.wait(1700, step);
    expect([rounds(), foe._unit_states.length]).toEqual([3, 0]);
    bout.wait(3000, step);
    expect(rounds()).toBe(3);
  });

  it("reports itself to the field", () => {
    const reportedStates: number[][] = [];
    const event = new GameEvent(EEventType.EEventType_AddState3, 0, 8);
    createEventHandler(bout.field._event_manager, event, null, (_owner, { _event }) => {
      reportedStates.push([0, 4, 8, 12].map((at) => _event._context?.getInt32(at) ?? -1));
    });
    add(STUN);
    bout.wait(100);
    expect(reportedStates).toEqual([[foe._unit_id, 2, 8, hero._unit_id]]);
    const reported = bout.clock.takeCalls("AddState")[0];
    expect(reported).toEqual([1, foe._unit_id, 1, STUN, 10_000, hero._unit_id, 913001001, 1]);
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
    const before = add(PLAIN, 0, old);
    const after = add(PLAIN, 0, next);
    expect(after !== undefined).toBe(taken);
    expect(foe._unit_states).toEqual([after ?? before]);
  });

  it("stacks others up to their limit, and at most 33 on a unit", () => {
    for (let i = 0; i < 4; i++) add(PILED);
    expect(bout.clock.takeCalls("AddState").map((details) => details.at(-1))).toEqual([1, 2, 3]);
    expect(add(ENDLESS)).toBeUndefined();
    const draw = vi.spyOn(bout.field._rand, "RandRange");
    const acceptedStates = Array.from({ length: 32 }, () => add(SHIELD)).filter(Boolean);
    expect([acceptedStates.length, foe._unit_states.length, draw.mock.calls.length]).toEqual([30, 33, 32]);
  });

  it.each([
    { roll: 59_999, taken: false },
    { roll: 60_000, taken: true },
  ])("with a roll of $roll succeeds against a resistance of 0.6: $taken", ({ roll, taken }) => {
    const draw = vi.spyOn(bout.field._rand, "RandRange").mockReturnValue(roll);
    Object.assign(foe._props, { AntiStunProp: 0.4, AntiAllStateTypeProp: 0.2 });
    expect(add(STUN) !== undefined).toBe(taken);
    expect(add(PLAIN)).toBeDefined();
    expect(draw.mock.calls).toEqual([
      [1, RESIST_STEPS],
      [1, RESIST_STEPS],
    ]);
  });

  it("fails on an immune unit, and says so unless that is disabled", () => {
    const shield = add(SHIELD);
    expect(foe.checkImmuneFlag(EStateImmuneType.EStateImmuneType_stun)).toBe(true);
    expect(add(STUN)).toBeUndefined();
    foe._show_immune_words = false;
    expect(add(STUN)).toBeUndefined();
    expect(bout.clock.takeCalls("ShowWords")).toEqual([[1, foe._unit_id, "i18n_10416", foe._fight_field]]);
    foe.removeSkillState(shield?._skill_state_id ?? 0, null);
    expect(add(STUN)).toBeDefined();
  });
});

it.each([
  { seconds: 0, shortened: 0, lasts: 10_000 },
  { seconds: 2, shortened: 0.25, lasts: 1500 },
  { seconds: 2, shortened: 0.9, lasts: 600 },
  { seconds: -1, shortened: 0.9, lasts: -1 },
])("a stun of $seconds seconds shortened by $shortened lasts $lasts ms", ({ seconds, shortened, lasts }) => {
  foe._props.StunDurantionProp = shortened;
  const end = add(STUN, seconds)?._state_end_time ?? 0;
  expect(lasts < 0 ? end : end - bout.clock.now).toBeCloseTo(lasts);
});

it("states can be removed by ID, group or type, the oldest first", () => {
  for (const stateId of [PILED, STUN, PILED, RAGE, PILED]) add(stateId);
  const remaining = () => foe._unit_states.map(({ _skill_state_id }) => _skill_state_id);
  foe.removeSkillStateBySid(PILED, 1, null);
  expect(remaining()).toEqual([2, 3, 4, 5]);
  foe.removeSkillStateByDispelType(2, 9, null);
  expect(remaining()).toEqual([3, 4, 5]);
  foe.removeSkillStateByGroup(Math.floor(RAGE / 1000), null);
  expect(remaining()).toEqual([3, 5]);
  foe.removeSkillStateByType(64, 1, null);
  expect(remaining()).toEqual([5]);
  bout.clock.takeCalls("DelState");
  foe.closeStates();
  expect([remaining(), bout.clock.takeCalls("DelState").length]).toEqual([[], 1]);
});

it("a flag stays until all its holders have released it, a hundred at most", () => {
  const { EControlFlag_NotBuff: flag } = EControlFlag;
  const flagCounts = Array.from({ length: 101 }, () => hero.refControlFlag(flag));
  expect(flagCounts.lastIndexOf(true)).toBe(99);
  for (let i = 0; i < 99; i++) hero.unrefControlFlag(flag);
  expect([hero.checkControlFlag(flag), hero.addSkillState(PLAIN, null, 1, 0)]).toEqual([true, undefined]);
  for (let i = 0; i < 3; i++) hero.unrefControlFlag(flag);
  expect([hero.checkControlFlag(flag), hero.refControlFlag(flag)]).toEqual([false, true]);
});
