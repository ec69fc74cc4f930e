import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EControlFlag, SkillEffectName } from "#scripts/battle/definitions/skill_enum";
import { FightUnit as FightUnitClass } from "#scripts/battle/unit/fight_unit";
import { createSkill } from "#scripts/battle/unit/hero";
import { GameGloop, GameGoods } from "#scripts/entity/roster_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GLOOPS, newPlayer } from "./field_fixture";
import { NORMAL_ATTACK, skillRow, TestFight, useTables } from "./unit_fixture";

const BOOK_SKILL = 914001001;
const HEAL = 915001001;
const HELP = 915002001;
const STRONG = 916001001;
const WEAK = 916002001;
const IDLE = 916003001;
const BOOK = 11051001;
const WING = 11150001;
const SENIOR_WING = 11230001;
const MOUNT = 1118020201;
const CLEVER = 19010037;
const LATE = 19010001;

const passive = { CastType: "ECastType_Passive", Aggression: -1 };
const attackUp = "SkillEffect,AttackValue,-1,0.5,0";

let bout: TestFight;
let hero: FightUnit;
const learn = (skillId: number, slot = -1) => hero.learnSkill(slot, createSkill(skillId, 1), 0);
const attackBonus = () => hero._props.SkillValueManager.get(-SkillEffectName.AttackValue - 1)?.Per ?? 0;

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      skillRow(NORMAL_ATTACK, { PrepareTime: 0.1 }),
      skillRow(BOOK_SKILL, { MinCD: 6 }),
      skillRow(HEAL, { Aggression: -1, TargetType: "ETargetType_Self" }),
      skillRow(HELP, { Aggression: -1 }),
      skillRow(STRONG, { ...passive, AttackActions: attackUp }),
      skillRow(WEAK, {
        ...passive,
        AttackActions: attackUp,
        AttackerConditions: "Cmp,(GetFightProp,Hp),<,50",
      }),
      skillRow(IDLE, { CoolDown: 0 }),
      ...[917001001, 915901001, 915101002].map((ID) => skillRow(ID)),
    ],
    WingsAttributeConfigData: [
      { ID: 100 * WING + 3, SkillID_1: 915101002, SkillID_2: 0, SkillID_3: 0, OwnAttributes: [] },
    ],
  }),
);

beforeEach(() => {
  bout = new TestFight();
  hero = bout.hero;
});

describe("learning", () => {
  it("sorts skills by their use and fills the lowest free slot", () => {
    for (const skillId of [NORMAL_ATTACK, HEAL, HELP, STRONG]) learn(skillId);
    const lists = [hero._attack_skills, hero._self_skills, hero._defence_skills, hero._state_skills];
    expect(lists.map((list) => list.map((skill) => skill._skill_sid))).toEqual([
      [NORMAL_ATTACK],
      [HEAL],
      [HELP],
      [STRONG],
    ]);
    hero.removeSkill(1);
    learn(IDLE);
    expect([hero.findSkill(IDLE)?._skill_index, hero._self_skills.length]).toEqual([1, 0]);
    while (learn(HELP) === 0);
    expect([hero._defence_skills.length, hero._unit_skill.length, learn(HELP, 64)]).toEqual([61, 64, -1]);
  });

  it("runs a passive skill once, and undoes it when another one needs its slot", () => {
    learn(STRONG, 7);
    hero.initPassiveSkill();
    expect(attackBonus()).toBe(0.5);
    learn(NORMAL_ATTACK, 7);
    expect([attackBonus(), hero._state_skills.length, hero.findSkill(STRONG)]).toEqual([0, 0, undefined]);
  });

  it("delays a passive skill until its conditions are met", () => {
    learn(WEAK, 7);
    expect([attackBonus(), hero._unit_skill[7], hero._state_skills.length]).toEqual([0, null, 1]);
    hero._props.Hp = 40;
    for (let i = 0; i < 2; i++) hero.initPassiveSkill();
    expect(attackBonus()).toBe(0.5);
  });

  it("undoes nothing if a passive skill never ran", () => {
    const controller = hero._unit_controller;
    hero._unit_controller = null;
    learn(STRONG, 7);
    hero._unit_controller = controller;
    hero.removeSkill(7);
    expect([attackBonus(), hero._unit_skill[7]]).toEqual([0, null]);
  });
});

describe("a skill's cooldown", () => {
  const restOf = (skillId: number, extra = 0) => hero.setSkillCooldown(skillId, extra);

  it("depends on speed and on other skills, and has a lower limit that reveals cheats", () => {
    hero._props.AttackSpeed = 2;
    expect([restOf(NORMAL_ATTACK), restOf(BOOK_SKILL), restOf(IDLE), restOf(1)]).toEqual([
      5000, 10_000, -1, -1,
    ]);
    hero.setSkillEffect(-1, SkillEffectName.CoolDown, -0.2, 0);
    expect([restOf(NORMAL_ATTACK), restOf(NORMAL_ATTACK, 50)]).toEqual([4000, 4050]);
    hero.setSkillEffect(-1, SkillEffectName.CoolDown, -0.79, 0);
    expect([restOf(NORMAL_ATTACK), bout.clock.takeCalls("Cheat").length]).toEqual([100, 0]);
    expect([restOf(BOOK_SKILL), bout.clock.takeCalls("Cheat").length]).toEqual([6000, 1]);
    expect(bout.field._min_skill_cds.get(NORMAL_ATTACK)).toBe(100);
  });

  it("of a skill book uses the player's bonus for books; a negative factor is a cheat", () => {
    bout.player.SkillManager.WearSkillRecord.add(1, BOOK);
    hero._props.SkillCD = 0.7;
    expect([hero.isInSkillBagE(914001), restOf(BOOK_SKILL), restOf(STRONG)]).toEqual([true, 7000, 10_000]);
    hero._props.SkillCD = -1;
    expect([restOf(BOOK_SKILL), bout.clock.takeCalls("Cheat")]).toEqual([99_999_990_000, [["skill_cd", -1]]]);
  });

  it("can be changed while it lasts, but not below zero", () => {
    restOf(NORMAL_ATTACK);
    bout.wait(7000);
    hero.changeSkillCooldown(NORMAL_ATTACK, 2);
    bout.wait(4000);
    expect(hero.isSkillCooldown(NORMAL_ATTACK)).toBe(true);
    hero.changeSkillCooldown(NORMAL_ATTACK, -10);
    expect(hero.isSkillCooldown(NORMAL_ATTACK)).toBe(false);
    expect(bout.clock.takeCalls("ChangeSkillCooldown").map((details) => details[3])).toEqual([2000, -1000]);
    bout.wait(100);
    hero.changeSkillCooldown(NORMAL_ATTACK, 10);
    expect([hero.isSkillCooldown(NORMAL_ATTACK), hero.isSkillCooldown(IDLE)]).toEqual([false, false]);
    restOf(NORMAL_ATTACK);
    hero.clearSkillCooldown(NORMAL_ATTACK);
    expect(hero.isSkillCooldown(NORMAL_ATTACK)).toBe(false);
  });
});

it("control flags forbid attacks, all skills, or only those of gloops and books", () => {
  bout.player.SkillManager.WearSkillRecord.add(1, BOOK);
  const rows = [BOOK_SKILL, HEAL].map((id) => ConfigLoad.SkillData.getDataById(id) as never);
  const allowed = () => [hero.canDefaultAttack(), ...rows.map((row) => hero.canSkillAttack(row))];
  const under = (flag: EControlFlag) => {
    hero.refControlFlag(flag);
    const result = allowed();
    hero.unrefControlFlag(flag);
    return result;
  };
  expect(under(EControlFlag.EControlFlag_NotAttack)).toEqual([false, true, true]);
  expect(under(EControlFlag.EControlFlag_NotSkillAttack)).toEqual([true, false, false]);
  expect(under(EControlFlag.EControlFlag_NotGloopAndBagSkillAttack)).toEqual([true, false, true]);
});

describe("the skills of a gloop", () => {
  function owner(gloopId: number, level: number, star = 0) {
    const player = newPlayer(GLOOPS);
    const gloop = new GameGloop();
    Object.assign(gloop, { ID: gloopId, Level: level, Star: star });
    player.GloopManager.add(gloopId, gloop);
    return player;
  }

  it("depend on its level and its stars", () => {
    const skills = (id: number, level: number, star?: number) =>
      FightUnitClass.getGloopSkill(id, owner(id, level, star));
    expect([skills(LATE, 34), skills(LATE, 35)]).toEqual([[], [913001001]]);
    expect(skills(CLEVER, 1)).toEqual([913037001, 913337001, 913137001]);
    expect(skills(CLEVER, 1, 9)).toEqual([913037002, 913337001, 913137002, 913237003, 913437003]);
    expect(FightUnitClass.getGloopSkill(CLEVER, newPlayer(GLOOPS))).toEqual([]);
  });

  it("include those of its wings and of the player's mounts", () => {
    const { WingsManager: wings, MountMgr: mounts } = bout.player;
    expect([hero.learnWingSkill(), hero.learnSeniorWingSkill(), hero.learnMountSkill()]).toEqual([
      false,
      false,
      true,
    ]);
    const level = new GameGoods();
    level.Level = 3;
    wings.GloopToWing.add(GLOOPS[0], WING);
    wings.Wings.add(WING, level);
    wings.WingToSeniorWing.add(WING, SENIOR_WING);
    mounts.BattleSkillMountIds.add(1, MOUNT);
    expect([hero.learnWingSkill(), hero.learnSeniorWingSkill(), hero.learnMountSkill()]).toEqual([
      true,
      true,
      true,
    ]);
    const learnedSkills = hero._attack_skills.map((skill) => [skill._skill_sid, skill._skill_level]);
    expect(learnedSkills).toEqual([
      [915101002, 2],
      [915901001, 1],
      [917001001, 1],
    ]);
    const { hero: next } = new TestFight(bout.player);
    expect([next._wingGroupId, next._wingSeniorId]).toEqual([WING, 100 * SENIOR_WING + 1]);
  });
});
