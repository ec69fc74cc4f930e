import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EAttackFailed, EContextType } from "#scripts/battle/definitions/skill_enum";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { createSkill } from "#scripts/battle/unit/hero";
import { MONSTERS } from "./field_fixture";
import { NORMAL_ATTACK, skillRow, TestFight, useTables } from "./unit_fixture";

const STAGED = 913501001;
const CIRCLE = 913502001;
const SELF = 913503001;
const FLURRY = 913504001;

let bout: TestFight;
let hero: FightUnit;
let foe: FightUnit;

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      skillRow(NORMAL_ATTACK, { PrepareTime: 0.1, DamageTime: 0.1 }),
      skillRow(STAGED, { ParamDamage: "2,3", DamageTimes: 3, AttackInterVal: 1, PrepareTime: 0.5 }),
      skillRow(CIRCLE, {
        TargetType: "ETargetType_Targets",
        AreaType: "EAreaType_Round",
        TargetMax: 99,
        AttackEndAction: "SetNum,1,1",
        CloseActions: "SetNum,2,1",
      }),
      skillRow(SELF, { TargetType: "ETargetType_Self", Aggression: -1 }),
      skillRow(FLURRY, { DamageTimes: 3, AttackInterVal: 0.5 }),
    ],
  }),
);

beforeEach(() => {
  bout = new TestFight();
  ({ hero, enemy: foe } = bout);
  Object.assign(hero._props, { SkillAddon: 1, AdvancedBaseAttackProp: 1 });
  for (const skill of [NORMAL_ATTACK, STAGED, CIRCLE, SELF, FLURRY])
    hero.learnSkill(-1, createSkill(skill, 1), 0);
  strengthen(foe);
  bout.clock.calls.length = 0;
});

function strengthen(unit: FightUnit) {
  unit._props.HpProp = 1000;
  unit.setHP(1000);
}

function cast(skillId: number, target = foe) {
  const context = new SkillActionContext();
  const { EContextType_Skill } = EContextType;
  context.reset(bout.field, hero._unit_id, EContextType_Skill, skillId, target._unit_id, target._cur_pos);
  const skill = hero.findSkill(skillId);
  return skill ? hero.skillAttack(skill, context) : undefined;
}

/** Returns the attack, skill, attacker, context, target, stage and damage of each new hit. */
const takeHits = () => bout.clock.takeCalls("AttackDamage").map((details) => details.slice(1, 8));

it.each([
  { roll: 0.3, shots: 6 },
  { roll: 0.7, shots: 2 },
])("one roll of $roll decides on double, triple and multiple shots: $shots in total", ({ roll, shots }) => {
  Object.assign(hero._props, { DoubleShotsProp: 1, TripleShotsProp: 0.5, MultiShotsProp: 0.5 });
  const draw = vi.spyOn(bout.field._rand, "RandRange").mockReturnValue(roll * 100_000);
  expect(cast(NORMAL_ATTACK)).toBe(0);
  expect(draw).toHaveBeenCalledOnce();
  expect(bout.clock.takeCalls("AttackBegin")[0][8]).toBe(shots);
});

it("the hits of an attack follow each other, each with its own strength, and the skill has a cooldown", () => {
  cast(STAGED);
  const [[, , skill, cooldown, before]] = bout.clock.takeCalls("SkillCooldown");
  expect([skill, cooldown, before]).toEqual([STAGED, 10_000, 1000 + 2000]);
  bout.wait(500);
  expect(takeHits()).toEqual([]);
  bout.wait(5000);
  expect(takeHits().map(([, , , , target, stage, damage]) => [target, stage, damage])).toEqual([
    [foe._unit_id, 1, 20],
    [foe._unit_id, 1, 30],
    [foe._unit_id, 1, 30],
  ]);
  expect([hero.isSkillCooldown(STAGED), bout.field._attacks.size]).toEqual([true, 1]);
});

it("if the target dies between two hits, the next one in sight takes the rest", () => {
  const next = bout.add(MONSTERS[1], 2, 9);
  strengthen(next);
  hero._unit_controller?._ai_enemies.push(foe, next);
  cast(FLURRY);
  bout.wait(100);
  hero.kill(foe, new SkillActionContext(bout.field));
  bout.wait(2000);
  expect([1000 - next._props.Hp, foe.isDead()]).toEqual([20, true]);
});

it("an area attack that hits nobody still runs to its end, which isn't shown", () => {
  cast(CIRCLE);
  bout.wait(1000);
  const callNames = bout.clock.calls.map(([name]) => name);
  expect([foe._props.Hp, hero._props.NumberStorage.get(1), hero._props.NumberStorage.get(2)]).toEqual([
    1000, 1, 1,
  ]);
  expect(callNames).toContain("AttackBegin");
  expect(callNames).not.toContain("AttackClose");
});

it.each([
  { skill: SELF, walks: true },
  { skill: FLURRY, walks: false },
])("a unit that uses $skill keeps walking: $walks", ({ skill, walks }) => {
  hero.beginMove(1, 1);
  cast(skill, skill === SELF ? hero : foe);
  expect(hero._is_move > 0).toBe(walks);
});

it("a unit that may not attack reports why, and the attack ends", () => {
  vi.spyOn(hero, "canSkillAttack").mockReturnValue(false);
  const { EAttackFailed_NoSkill } = EAttackFailed;
  expect(cast(FLURRY)).toBe(EAttackFailed_NoSkill);
  expect(bout.clock.takeCalls("AttackFailed")).toEqual([[1, hero._unit_id, FLURRY, EAttackFailed_NoSkill]]);
  bout.wait(1000);
  expect([foe._props.Hp, hero.isSkillCooldown(FLURRY)]).toEqual([1000, false]);
});
