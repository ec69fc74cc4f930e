import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import {
  EContextType,
  EEventType,
  ESkillResult,
  SkillEffectName,
} from "#scripts/battle/definitions/skill_enum";
import { GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { DamageCalc } from "#scripts/battle/unit/damage_calc";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { GLOOP_IDS, MONSTER_IDS } from "./field_fixture";
import { createSkillRow, TestFight, useTables } from "./unit_fixture";

const ATTACK_SKILL_ID = 913501001;
const REACTION_SKILL_ID = 913502001;
const STEP_COUNT = 100_000;

let fight: TestFight;
let hero: FightUnit;
let enemy: FightUnit;

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      createSkillRow(ATTACK_SKILL_ID, { Aggression: 2, TargetAction: "SetNum,1,1" }),
      createSkillRow(REACTION_SKILL_ID, {
        CastType: "ECastType_Trigger",
        TargetType: "ETargetType_Self",
        Aggression: -1,
        AttackActions: "SetNum,2,1",
      }),
    ],
  }),
);

beforeEach(() => {
  fight = new TestFight();
  ({ hero, enemy } = fight);
  Object.assign(enemy._props, { AttackValue: 10, CritDmgProp: 2, CritExtProp: 1 });
});

/** Deals one hit with fixed random numbers: `roll` decides the result, `parry` whether it is parried. */
function computeHit(
  attacker: FightUnit,
  target: FightUnit,
  roll: number,
  parry = 1,
  addon = { per: 0, abs: 0 },
) {
  const draws = [roll, parry];
  vi.spyOn(fight.field._rand, "RandRange").mockImplementation(() => (draws.shift() ?? 1) * STEP_COUNT);
  const context = new SkillActionContext();
  const { EContextType_Skill } = EContextType;
  context.reset(fight.field, attacker._unit_id, EContextType_Skill, ATTACK_SKILL_ID, target._unit_id);
  context._damage_addon_per = addon.per;
  context._damage_addon_diff = addon.abs;
  const skill = ConfigLoad.SkillData.getDataById(ATTACK_SKILL_ID);
  if (!skill) throw new Error(`SkillData has no skill ${ATTACK_SKILL_ID}`);
  DamageCalc.calPreDamage(skill, attacker, context, null);
  DamageCalc.calcDamage(skill, target, context, true, null);
  return context._damage_context;
}

describe("a roll", () => {
  it.each([
    { roll: 0.05, damage: 80, result: ESkillResult.ESkillResult_LUCKY_CRIT },
    { roll: 0.12, damage: 1, result: ESkillResult.ESkillResult_MISSING },
    { roll: 0.2, damage: 20, result: ESkillResult.ESkillResult_CRITICAL },
    { roll: 0.5, damage: 10, result: ESkillResult.ESkillResult_NORMAL },
  ])("of $roll does $damage damage", ({ roll, damage, result }) => {
    Object.assign(enemy._props, { LuckyCritProp: 0.1, HitRateProp: 0.05, CritProp: 0.3 });
    hero._props.MissProp = 0.2;
    const event = new GameEvent(EEventType.EEventType_Damaged, hero._unit_id, 0);
    hero._unit_controller?._event_marker?.regSkillEvent(event, REACTION_SKILL_ID, 0, []);
    expect(computeHit(enemy, hero, roll)).toMatchObject({ _damage_sum: damage, _damage_result: result });
    // A miss also notifies listeners, but the skill's own actions don't run.
    const { NumberStorage } = hero._props;
    const isMiss = result === ESkillResult.ESkillResult_MISSING;
    expect(100 - hero._props.Hp).toEqual(damage);
    expect(NumberStorage.get(2)).toBe(1);
    expect(NumberStorage.get(1)).toEqual(isMiss ? undefined : 1);
  });
});

it("a monster's critical hits do more damage than its normal ones", () => {
  const monster = fight.add(MONSTER_IDS[1], 2, 8);
  monster._props.CritProp = 0.1;
  const [plain, critical] = [0.5, 0.05].map((roll) => computeHit(monster, hero, roll)._damage_sum);
  expect(plain).toBeGreaterThan(0);
  expect(critical).toEqual(1.5 * plain);
});

it("a parry halves all damage of a hit, including bonuses", () => {
  Object.assign(enemy._props, { CritProp: 1 });
  hero._props.ParryProp = 0.5;
  const addon = { per: 0.5, abs: 4 };
  expect(computeHit(enemy, hero, 0.5, 0.4, addon)).toMatchObject({
    _damage_sum: (20 * 1.5 + 4) / 2,
    _damage_result: ESkillResult.ESkillResult_BLOCK,
  });
});

it("no defense reduces a hit by more than 70%", () => {
  hero._props.FinalDecreasedDmgProp = 5;
  expect(computeHit(enemy, hero, 0.5)._damage_sum).toBeCloseTo(3);
});

it("no hit heals, however much the target reduces damage", () => {
  hero.setHP(50);
  for (const less of [0.4, 0.7]) hero.setSkillEffect(-1, SkillEffectName.DecreasedDmgProp, 0, less);
  expect(computeHit(enemy, hero, 0.5)._damage_sum).toBe(0);
  expect(hero._props.Hp).toBe(50);
});

describe("life steal and reflected damage", () => {
  const { Opposite } = AppConst.CorpType;

  it.each([
    { against: "a player", stolen: 5 },
    { against: "a monster", stolen: 0 },
  ])("of a hit on $against: $stolen health stolen, 20% of damage reflected", ({ against, stolen }) => {
    const controller = fight.field.createUnitController();
    const rival = fight.field.createFightUnit(controller, GLOOP_IDS[1], Opposite, fight.player) as FightUnit;
    const target = against === "a player" ? rival : enemy;
    Object.assign(hero._props, { SkillAddon: 1, AbsorbHpProp: 0.5, BackDmgProp: 1 });
    target._props.BackDmgProp = 0.2;
    hero.setHP(50);
    const record = computeHit(hero, target, 0.5);
    expect(record).toMatchObject({ _damage_sum: 10, _absorb_hp: stolen, _damage_back: 2 });
    // Reflected damage isn't reflected again.
    expect(hero._props.Hp).toBe(50 + stolen - 2);
  });
});
