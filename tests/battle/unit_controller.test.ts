import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { ECtrlState } from "#scripts/battle/definitions/fight_enum";
import { EEventType } from "#scripts/battle/definitions/skill_enum";
import { FightField } from "#scripts/battle/field/fight_field";
import { GameEvent, GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { createSkill } from "#scripts/battle/unit/hero";
import { SkillEventMarker } from "#scripts/battle/unit/skill_event_marker";
import {
  createPlayer,
  createStageRow,
  FightClock,
  GLOOP_IDS,
  getSideUnits,
  prepareField,
  useStages,
} from "./field_fixture";

const BOOK_SKILL_ID = 913001001;
const NORMAL_ATTACK_ID = 910001001;

describe("a unit", () => {
  let clock: FightClock;
  let field: FightField;
  let hero: FightUnit;
  let monster: FightUnit;
  let player: ReturnType<typeof createPlayer> & { _auto_skill?: boolean };
  /** Skills that the hero has used. */
  let usedSkillIds: number[];

  beforeAll(() =>
    useStages([createStageRow(1, { UnitIDs: "21001001", PosesX: "10", ATKPower: 0, HPPower: 1e9 })]),
  );

  beforeEach(() => {
    clock = new FightClock();
    field = new FightField(5, clock.manager);
    field._fight_id = 1;
    player = createPlayer(GLOOP_IDS);
    prepareField(field, player, 1);
    [hero] = getSideUnits(field, 1);
    [monster] = getSideUnits(field, 2);
    usedSkillIds = [];
    const attack = hero.skillAttack.bind(hero);
    vi.spyOn(hero, "skillAttack").mockImplementation((skill, context) => {
      usedSkillIds.push(skill._skill_sid);
      return attack(skill, context);
    });
  });

  it("walks until its enemy is in reach, then stops and attacks", () => {
    field.nextFight();
    clock.run(200);
    expect(hero._is_move).toBe(100);
    expect(hero._unit_controller?._controller_state).toEqual(ECtrlState.ECtrlState_Move);
    clock.run(5000);
    expect(hero._is_move).toBe(0);
    expect(hero._unit_controller?._controller_state).toEqual(ECtrlState.ECtrlState_Attack);
    const distance = monster._cur_pos - hero._cur_pos;
    expect(distance).toBeGreaterThan(1);
    expect(distance).toBeLessThanOrEqual(2.2);
    expect(new Set(usedSkillIds)).toEqual(new Set([NORMAL_ATTACK_ID]));
    const stops = clock.takeCalls("fightUnitStopMove").filter(([, unitId]) => unitId === hero._unit_id);
    expect(stops).toEqual([[1, hero._unit_id, 0, hero._cur_pos, field]]);
  });

  it.each([
    { auto: true, first: BOOK_SKILL_ID },
    { auto: false, first: NORMAL_ATTACK_ID },
  ])("saves its skills for taps unless they are automatic: $auto", ({ auto, first }) => {
    player._auto_skill = auto;
    hero.learnSkill(-1, createSkill(BOOK_SKILL_ID, 1), 0);
    hero._cur_pos = monster._cur_pos - 1;
    field.nextFight();
    clock.run(200);
    expect(usedSkillIds[0]).toBe(first);
  });

  it("uses a tapped skill at its next decision, and ignores taps during the cooldown", () => {
    hero.learnSkill(-1, createSkill(BOOK_SKILL_ID, 1), 0);
    hero._cur_pos = monster._cur_pos - 1;
    field.nextFight();
    clock.run(1000);
    expect(usedSkillIds).not.toContain(BOOK_SKILL_ID);
    const controller = hero._unit_controller as unknown as { manualUseSkill(skillId: number): void };
    controller.manualUseSkill(BOOK_SKILL_ID);
    controller.manualUseSkill(BOOK_SKILL_ID);
    clock.run(500);
    controller.manualUseSkill(BOOK_SKILL_ID);
    clock.run(60_000);
    expect(usedSkillIds.filter((id) => id === BOOK_SKILL_ID)).toEqual([BOOK_SKILL_ID]);
  });

  it("uses a tapped skill when a target comes into reach, unless that takes too long", () => {
    hero.learnSkill(-1, createSkill(BOOK_SKILL_ID, 1), 0);
    const { manualUseSkill } = hero._unit_controller as unknown as { manualUseSkill(skillId: number): void };
    const tap = () => manualUseSkill.call(hero._unit_controller, BOOK_SKILL_ID);
    field.nextFight();
    clock.run(300);
    const isAlive = vi.spyOn(monster, "isAlive").mockReturnValue(false);
    tap();
    clock.run(5000);
    hero._cur_pos = monster._cur_pos - 1;
    isAlive.mockReturnValue(true);
    clock.run(1000);
    expect(usedSkillIds).not.toContain(BOOK_SKILL_ID);
    isAlive.mockReturnValue(false);
    tap();
    clock.run(1000);
    // The field calls this when the next stage begins.
    hero._unit_controller?.refreshState();
    expect(usedSkillIds).not.toContain(BOOK_SKILL_ID);
    isAlive.mockReturnValue(true);
    clock.run(1000);
    expect(usedSkillIds).toContain(BOOK_SKILL_ID);
  });

  it("continues after an error, and stops when the fight is decided", () => {
    field.nextFight();
    clock.run(100);
    const selectTargets = vi.spyOn(field, "selectTargets").mockImplementationOnce(() => {
      throw new Error("a mistake");
    });
    expect(() => clock.run(100)).toThrow("a mistake");
    selectTargets.mockClear();
    clock.run(1000);
    expect(selectTargets.mock.calls.length).toBeGreaterThan(9);
    field._fight_time_duration = 1;
    clock.run(5000);
    selectTargets.mockClear();
    clock.run(1000);
    expect(field._fight_result).toBe(2);
    expect(selectTargets).toHaveBeenCalledTimes(0);
  });
});

describe("a unit's marks of the events to which its skills react", () => {
  const hit = new GameEvent(EEventType.EEventType_Damaged, 1, 2);
  const otherHit = new GameEvent(EEventType.EEventType_Damaged, 1, 3);

  it("keep their order, and can be removed by event and skill even during an iteration", () => {
    const marker = new SkillEventMarker();
    marker.regSkillEvent(hit, 11, 0, [1]);
    marker.regSkillEvent(otherHit, 11, 0, []);
    marker.regSkillEvent(hit, 12, 5, []);
    const getMarkedSkills = () =>
      marker._mark_events[EEventType.EEventType_Damaged]?.map((event) => event._skill_sid);
    const walked: number[] = [];
    for (const event of marker._mark_events[EEventType.EEventType_Damaged] ?? []) {
      walked.push(event._skill_sid);
      marker.unregEvent(hit, 12);
    }
    expect(walked).toEqual([11, 11, 12]);
    expect(getMarkedSkills()).toEqual([11, 11]);
    marker.unregEvent(hit);
    expect(marker._mark_events[EEventType.EEventType_Damaged]?.[0]._event._event_key1).toBe(3);
  });

  it("are copied to the next controller", () => {
    const old = new SkillEventMarker();
    const next = new SkillEventMarker();
    old.regSkillEvent(hit, 11, 4, [1, 2]);
    next.cloneEvents(old._mark_events);
    old.unregEvent(hit, 11);
    const event = { _skill_sid: 11, _state_id: 4, _params: [1, 2] };
    expect(next._mark_events[EEventType.EEventType_Damaged]).toMatchObject([event]);
  });

  it("pass events on to the field, which provides a buffer only if there is a listener", () => {
    const manager = new GameEventManager();
    const marker = new SkillEventMarker();
    marker.initEventMarker(manager);
    const health = new GameEvent(EEventType.EEventType_UnitHP, 1, 1);
    expect(marker.raiseEvent(health)).toBeNull();
    vi.spyOn(manager, "isListenEvent").mockReturnValue(true);
    expect(marker.raiseEvent(health)?.byteLength).toBeGreaterThanOrEqual(8);
  });
});
