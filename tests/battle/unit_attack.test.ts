import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EAttackFailed, EContextType } from "#scripts/battle/definitions/skill_enum";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { createSkill } from "#scripts/battle/unit/hero";
import { MONSTER_IDS } from "./field_fixture";
import { createSkillRow, NORMAL_ATTACK, TestFight, useTables } from "./unit_fixture";

const STAGED_SKILL_ID = 913501001;
const AREA_SKILL_ID = 913502001;
const SELF_SKILL_ID = 913503001;
const REPEATED_SKILL_ID = 913504001;

let fight: TestFight;
let hero: FightUnit;
let enemy: FightUnit;

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      createSkillRow(NORMAL_ATTACK, { PrepareTime: 0.1, DamageTime: 0.1 }),
      createSkillRow(STAGED_SKILL_ID, {
        ParamDamage: "2,3",
        DamageTimes: 3,
        AttackInterVal: 1,
        PrepareTime: 0.5,
      }),
      createSkillRow(AREA_SKILL_ID, {
        TargetType: "ETargetType_Targets",
        AreaType: "EAreaType_Round",
        TargetMax: 99,
        AttackEndAction: "SetNum,1,1",
        CloseActions: "SetNum,2,1",
      }),
      createSkillRow(SELF_SKILL_ID, { TargetType: "ETargetType_Self", Aggression: -1 }),
      createSkillRow(REPEATED_SKILL_ID, { DamageTimes: 3, AttackInterVal: 0.5 }),
    ],
  }),
);

beforeEach(() => {
  fight = new TestFight();
  ({ hero, enemy } = fight);
  Object.assign(hero._props, { SkillAddon: 1, AdvancedBaseAttackProp: 1 });
  for (const skill of [NORMAL_ATTACK, STAGED_SKILL_ID, AREA_SKILL_ID, SELF_SKILL_ID, REPEATED_SKILL_ID])
    hero.learnSkill(-1, createSkill(skill, 1), 0);
  strengthen(enemy);
  fight.clock.calls.length = 0;
});

function strengthen(unit: FightUnit) {
  unit._props.HpProp = 1000;
  unit.setHP(1000);
}

function cast(skillId: number, target = enemy) {
  const context = new SkillActionContext();
  const { EContextType_Skill } = EContextType;
  context.reset(fight.field, hero._unit_id, EContextType_Skill, skillId, target._unit_id, target._cur_pos);
  const skill = hero.findSkill(skillId);
  return skill ? hero.skillAttack(skill, context) : undefined;
}

/** Returns the attack, skill, attacker, context, target, stage and damage of each new hit. */
const takeHits = () => fight.clock.takeCalls("AttackDamage").map((details) => details.slice(1, 8));

it.each([
  { roll: 0.3, shots: 6 },
  { roll: 0.7, shots: 2 },
])("one roll of $roll decides on double, triple and multiple shots: $shots in total", ({ roll, shots }) => {
  Object.assign(hero._props, { DoubleShotsProp: 1, TripleShotsProp: 0.5, MultiShotsProp: 0.5 });
  const draw = vi.spyOn(fight.field._rand, "RandRange").mockReturnValue(roll * 100_000);
  expect(cast(NORMAL_ATTACK)).toBe(0);
  expect(draw).toHaveBeenCalledOnce();
  expect(fight.clock.takeCalls("AttackBegin")[0][8]).toBe(shots);
});

it("the hits of an attack follow each other, each with its own strength, and the skill has a cooldown", () => {
  cast(STAGED_SKILL_ID);
  const [[, , skill, cooldown, before]] = fight.clock.takeCalls("SkillCooldown");
  expect(skill).toBe(STAGED_SKILL_ID);
  expect(cooldown).toBe(10_000);
  expect(before).toEqual(1000 + 2000);
  fight.wait(500);
  expect(takeHits()).toEqual([]);
  fight.wait(5000);
  expect(takeHits().map(([, , , , target, stage, damage]) => [target, stage, damage])).toEqual([
    [enemy._unit_id, 1, 20],
    [enemy._unit_id, 1, 30],
    [enemy._unit_id, 1, 30],
  ]);
  expect(hero.isSkillCooldown(STAGED_SKILL_ID)).toBe(true);
  expect(fight.field._attacks.size).toBe(1);
});

it("if the target dies between two hits, the remaining hits go to the next enemy in sight", () => {
  const next = fight.add(MONSTER_IDS[1], 2, 9);
  strengthen(next);
  hero._unit_controller?._ai_enemies.push(enemy, next);
  cast(REPEATED_SKILL_ID);
  fight.wait(100);
  hero.kill(enemy, new SkillActionContext(fight.field));
  fight.wait(2000);
  expect(1000 - next._props.Hp).toBe(20);
  expect(enemy.isDead()).toBe(true);
});

it("an area attack that hits nobody still runs to its end, which isn't shown", () => {
  cast(AREA_SKILL_ID);
  fight.wait(1000);
  const callNames = fight.clock.calls.map(([name]) => name);
  expect(enemy._props.Hp).toBe(1000);
  expect(hero._props.NumberStorage.get(1)).toBe(1);
  expect(hero._props.NumberStorage.get(2)).toBe(1);
  expect(callNames).toContain("AttackBegin");
  expect(callNames).not.toContain("AttackClose");
});

it.each([
  { skill: SELF_SKILL_ID, walks: true },
  { skill: REPEATED_SKILL_ID, walks: false },
])("a unit that uses $skill keeps walking: $walks", ({ skill, walks }) => {
  hero.beginMove(1, 1);
  cast(skill, skill === SELF_SKILL_ID ? hero : enemy);
  expect(hero._is_move > 0).toBe(walks);
});

it("a unit that may not attack reports why, and the attack ends", () => {
  vi.spyOn(hero, "canSkillAttack").mockReturnValue(false);
  const { EAttackFailed_NoSkill } = EAttackFailed;
  expect(cast(REPEATED_SKILL_ID)).toBe(EAttackFailed_NoSkill);
  expect(fight.clock.takeCalls("AttackFailed")).toEqual([
    [1, hero._unit_id, REPEATED_SKILL_ID, EAttackFailed_NoSkill],
  ]);
  fight.wait(1000);
  expect(enemy._props.Hp).toBe(1000);
  expect(hero.isSkillCooldown(REPEATED_SKILL_ID)).toBe(false);
});
