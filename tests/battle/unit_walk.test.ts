import { beforeAll, describe, expect, it } from "vitest";
import { createSkill } from "#scripts/battle/unit/hero";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { createPlayer, GLOOP_IDS } from "./field_fixture";
import { createSkillRow, NORMAL_ATTACK, TestFight, useTables } from "./unit_fixture";

const REMOTE_SKILL_ID = 914001001;

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      createSkillRow(NORMAL_ATTACK, { FireRange: 2 }),
      createSkillRow(REMOTE_SKILL_ID, { FireRange: 1, AttackKind: "remote" }),
    ],
  }),
);

/**
 * Creates a fight in a stage that is 20 units long, and in which gloops start at 2.5. This fight's gloop
 * stands at 5 instead.
 */
const createFight = (fightId?: number) => new TestFight(createPlayer(GLOOP_IDS), fightId);

describe("a walking unit", () => {
  it("goes as far as its speed and the time allow", () => {
    const { hero, clock } = createFight();
    hero._cur_pos = 2.5;
    expect(hero.beginMove(1, 1)).toBe(0);
    expect(clock.takeCalls("fightUnitMove")[0].slice(0, -1)).toEqual([1, 1, hero._unit_id, 1, 0, 2.5, 20, 2]);
    hero.updateMove(clock.now + 100);
    expect(hero._cur_pos).toBeCloseTo(2.7);
  });

  it("stops for good at the far end, before the step that would go beyond it", () => {
    const { hero, clock } = createFight();
    hero._cur_pos = 19.9;
    hero.beginMove(1, 1);
    for (const time of [100, 200]) hero.updateMove(clock.now + time);
    expect(hero._cur_pos).toBe(19.9);
    expect(hero._is_move).toBe(0);
    expect(hero._pos_to_end).toBe(true);
    expect(clock.takeCalls("fightUnitStopMove").length).toBe(1);
    expect(hero.beginMove(1, 1)).toBe(-1);
  });

  it("doesn't start if the end is in reach and there are enemies, nor without speed", () => {
    const { hero, enemy } = createFight();
    hero._unit_controller?._ai_enemies.push(enemy);
    expect(hero.beginMove(1, 1)).toBe(-1);
    hero._props.MoveSpeed = 0;
    (hero._unit_controller?._ai_enemies ?? []).length = 0;
    expect(hero.beginMove(1, 1)).toBe(-1);
  });
});

it.each([
  { fight: "the main line", id: AppConst.MainFieldType, reach: 3 },
  { fight: "the coin cave", id: AppConst.DungeonTypeCoinId, reach: 5 },
])("melee range is $reach in $fight, once it has been determined", ({ id, reach }) => {
  const { hero } = createFight(id);
  for (const skillId of [NORMAL_ATTACK, REMOTE_SKILL_ID]) hero.learnSkill(-1, createSkill(skillId, 1), 0);
  hero._props.AttackRangeProp = 0.5;
  expect(hero.getAttackDistance()).toBe(10_000);
  expect(hero.getAttackDistance()).toEqual(reach);
  expect(hero.getMinDistance()).toBe(1.5);
});

it.each([
  { corp: 2, from: 6, mode: 0, to: 7.5 },
  { corp: 2, from: 6, mode: 1, to: 9 },
  { corp: 2, from: 9, mode: 1, to: 10 },
  { corp: 2, from: 6, mode: 2, to: 9 },
  { corp: 2, from: 8, mode: 0, to: 8 },
  { corp: 1, from: 5, mode: 0, to: 2.5 },
  { corp: 1, from: 1, mode: 1, to: 0 },
])("a push by 3 in mode $mode moves side $corp from $from to $to", ({ corp, from, mode, to }) => {
  const { hero, enemy, clock } = createFight();
  const unit = corp === 1 ? hero : enemy;
  unit._cur_pos = from;
  unit.handleBeatBack(4, 3, 600, mode);
  expect(unit._cur_pos).toBe(to);
  const distance = to - from;
  const reported = clock.takeCalls("BeatBack").map((details) => details.slice(2, -1));
  expect(reported).toEqual(distance ? [[4, distance, (600 * Math.abs(distance)) / 3]] : []);
});

it("a building never moves", () => {
  const { enemy } = createFight();
  const row = ConfigLoad.UnitData.cfgs.find(({ _unit_type }) => _unit_type === 4);
  expect(enemy.beginMove(-1, 1)).toBe(0);
  enemy._unit_sid = row?.ID ?? 0;
  expect(row !== undefined).toBe(true);
  expect(enemy.beginMove(-1, 1)).toBe(-1);
});
