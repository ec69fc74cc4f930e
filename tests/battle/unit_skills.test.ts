import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EControlFlag, SkillEffectName } from "#scripts/battle/definitions/skill_enum";
import { FightUnit as FightUnitClass } from "#scripts/battle/unit/fight_unit";
import { createSkill } from "#scripts/battle/unit/hero";
import { GameGloop, GameGoods } from "#scripts/entity/roster_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { repeatWhile } from "#server/repeat_while";
import { createPlayer, GLOOP_IDS } from "./field_fixture";
import { createSkillRow, NORMAL_ATTACK, TestFight, useTables } from "./unit_fixture";

const BOOK_SKILL_ID = 914001001;
const SELF_SKILL_ID = 915001001;
const DEFENCE_SKILL_ID = 915002001;
const PASSIVE_SKILL_ID = 916001001;
const CONDITIONAL_SKILL_ID = 916002001;
const UNLIMITED_SKILL_ID = 916003001;
const BOOK_ID = 11051001;
const WING_ID = 11150001;
const SENIOR_WING_ID = 11230001;
const MOUNT_ID = 1118020201;
const GLOOP_WITH_EXTRA_SKILLS_ID = 19010037;
const GLOOP_WITH_LATE_SKILL_ID = 19010001;

const passive = { CastType: "ECastType_Passive", Aggression: -1 };
const attackUp = "SkillEffect,AttackValue,-1,0.5,0";

let fight: TestFight;
let hero: FightUnit;
const learn = (skillId: number, slot = -1) => hero.learnSkill(slot, createSkill(skillId, 1), 0);
const getAttackBonus = () => hero._props.SkillValueManager.get(-SkillEffectName.AttackValue - 1)?.Per ?? 0;

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      createSkillRow(NORMAL_ATTACK, { PrepareTime: 0.1 }),
      createSkillRow(BOOK_SKILL_ID, { MinCD: 6 }),
      createSkillRow(SELF_SKILL_ID, { Aggression: -1, TargetType: "ETargetType_Self" }),
      createSkillRow(DEFENCE_SKILL_ID, { Aggression: -1 }),
      createSkillRow(PASSIVE_SKILL_ID, { ...passive, AttackActions: attackUp }),
      createSkillRow(CONDITIONAL_SKILL_ID, {
        ...passive,
        AttackActions: attackUp,
        AttackerConditions: "Cmp,(GetFightProp,Hp),<,50",
      }),
      createSkillRow(UNLIMITED_SKILL_ID, { CoolDown: 0 }),
      ...[917001001, 915901001, 915101002].map((ID) => createSkillRow(ID)),
    ],
    WingsAttributeConfigData: [
      { ID: 100 * WING_ID + 3, SkillID_1: 915101002, SkillID_2: 0, SkillID_3: 0, OwnAttributes: [] },
    ],
  }),
);

beforeEach(() => {
  fight = new TestFight();
  hero = fight.hero;
});

describe("learning", () => {
  it("sorts skills by their use and fills the lowest free slot", () => {
    for (const skillId of [NORMAL_ATTACK, SELF_SKILL_ID, DEFENCE_SKILL_ID, PASSIVE_SKILL_ID]) learn(skillId);
    const lists = [hero._attack_skills, hero._self_skills, hero._defence_skills, hero._state_skills];
    expect(lists.map((list) => list.map((skill) => skill._skill_sid))).toEqual([
      [NORMAL_ATTACK],
      [SELF_SKILL_ID],
      [DEFENCE_SKILL_ID],
      [PASSIVE_SKILL_ID],
    ]);
    hero.removeSkill(1);
    learn(UNLIMITED_SKILL_ID);
    expect(hero.findSkill(UNLIMITED_SKILL_ID)?._skill_index).toBe(1);
    expect(hero._self_skills.length).toBe(0);
    repeatWhile(() => learn(DEFENCE_SKILL_ID) === 0);
    expect(hero._defence_skills.length).toBe(61);
    expect(hero._unit_skill.length).toBe(64);
    expect(learn(DEFENCE_SKILL_ID, 64)).toBe(-1);
  });

  it("runs a passive skill once, and undoes it when another one needs its slot", () => {
    learn(PASSIVE_SKILL_ID, 7);
    hero.initPassiveSkill();
    expect(getAttackBonus()).toBe(0.5);
    learn(NORMAL_ATTACK, 7);
    expect(getAttackBonus()).toBe(0);
    expect(hero._state_skills.length).toBe(0);
    expect(hero.findSkill(PASSIVE_SKILL_ID)).toBeUndefined();
  });

  it("delays a passive skill until its conditions are met", () => {
    learn(CONDITIONAL_SKILL_ID, 7);
    expect(getAttackBonus()).toBe(0);
    expect(hero._unit_skill[7]).toBe(null);
    expect(hero._state_skills.length).toBe(1);
    hero._props.Hp = 40;
    for (let i = 0; i < 2; i++) hero.initPassiveSkill();
    expect(getAttackBonus()).toBe(0.5);
  });

  it("undoes nothing if a passive skill never ran", () => {
    const controller = hero._unit_controller;
    hero._unit_controller = null;
    learn(PASSIVE_SKILL_ID, 7);
    hero._unit_controller = controller;
    hero.removeSkill(7);
    expect(getAttackBonus()).toBe(0);
    expect(hero._unit_skill[7]).toBe(null);
  });
});

describe("a skill's cooldown", () => {
  const startCooldown = (skillId: number, extra = 0) => hero.setSkillCooldown(skillId, extra);

  it("depends on speed and on other skills, and has a lower limit that reveals cheats", () => {
    hero._props.AttackSpeed = 2;
    expect(startCooldown(NORMAL_ATTACK)).toBe(5000);
    expect(startCooldown(BOOK_SKILL_ID)).toBe(10_000);
    expect(startCooldown(UNLIMITED_SKILL_ID)).toBe(-1);
    expect(startCooldown(1)).toBe(-1);
    hero.setSkillEffect(-1, SkillEffectName.CoolDown, -0.2, 0);
    expect(startCooldown(NORMAL_ATTACK)).toBe(4000);
    expect(startCooldown(NORMAL_ATTACK, 50)).toBe(4050);
    hero.setSkillEffect(-1, SkillEffectName.CoolDown, -0.79, 0);
    expect(startCooldown(NORMAL_ATTACK)).toBe(100);
    expect(fight.clock.takeCalls("Cheat").length).toBe(0);
    expect(startCooldown(BOOK_SKILL_ID)).toBe(6000);
    expect(fight.clock.takeCalls("Cheat").length).toBe(1);
    expect(fight.field._min_skill_cds.get(NORMAL_ATTACK)).toBe(100);
  });

  it("of a skill book uses the player's bonus for books; a negative factor is a cheat", () => {
    fight.player.SkillManager.WearSkillRecord.add(1, BOOK_ID);
    hero._props.SkillCD = 0.7;
    expect(hero.isInSkillBagE(914001)).toBe(true);
    expect(startCooldown(BOOK_SKILL_ID)).toBe(7000);
    expect(startCooldown(PASSIVE_SKILL_ID)).toBe(10_000);
    hero._props.SkillCD = -1;
    expect(startCooldown(BOOK_SKILL_ID)).toBe(99_999_990_000);
    expect(fight.clock.takeCalls("Cheat")).toEqual([["skill_cd", -1]]);
  });

  it("can be changed while it lasts, but not below zero", () => {
    startCooldown(NORMAL_ATTACK);
    fight.wait(7000);
    hero.changeSkillCooldown(NORMAL_ATTACK, 2);
    fight.wait(4000);
    expect(hero.isSkillCooldown(NORMAL_ATTACK)).toBe(true);
    hero.changeSkillCooldown(NORMAL_ATTACK, -10);
    expect(hero.isSkillCooldown(NORMAL_ATTACK)).toBe(false);
    expect(fight.clock.takeCalls("ChangeSkillCooldown").map((details) => details[3])).toEqual([2000, -1000]);
    fight.wait(100);
    hero.changeSkillCooldown(NORMAL_ATTACK, 10);
    expect(hero.isSkillCooldown(NORMAL_ATTACK)).toBe(false);
    expect(hero.isSkillCooldown(UNLIMITED_SKILL_ID)).toBe(false);
    startCooldown(NORMAL_ATTACK);
    hero.clearSkillCooldown(NORMAL_ATTACK);
    expect(hero.isSkillCooldown(NORMAL_ATTACK)).toBe(false);
  });
});

it("control flags forbid attacks, all skills, or only those of gloops and books", () => {
  fight.player.SkillManager.WearSkillRecord.add(1, BOOK_ID);
  const rows = [BOOK_SKILL_ID, SELF_SKILL_ID].map((id) => ConfigLoad.SkillData.getDataById(id) as never);
  const getPermissions = () => [hero.canDefaultAttack(), ...rows.map((row) => hero.canSkillAttack(row))];
  const getPermissionsUnder = (flag: EControlFlag) => {
    hero.refControlFlag(flag);
    const result = getPermissions();
    hero.unrefControlFlag(flag);
    return result;
  };
  expect(getPermissionsUnder(EControlFlag.EControlFlag_NotAttack)).toEqual([false, true, true]);
  expect(getPermissionsUnder(EControlFlag.EControlFlag_NotSkillAttack)).toEqual([true, false, false]);
  expect(getPermissionsUnder(EControlFlag.EControlFlag_NotGloopAndBagSkillAttack)).toEqual([
    true,
    false,
    true,
  ]);
});

describe("the skills of a gloop", () => {
  function createOwner(gloopId: number, level: number, star = 0) {
    const player = createPlayer(GLOOP_IDS);
    const gloop = new GameGloop();
    Object.assign(gloop, { ID: gloopId, Level: level, Star: star });
    player.GloopManager.add(gloopId, gloop);
    return player;
  }

  it("depend on its level and its stars", () => {
    const getSkills = (id: number, level: number, star?: number) =>
      FightUnitClass.getGloopSkill(id, createOwner(id, level, star));
    expect(getSkills(GLOOP_WITH_LATE_SKILL_ID, 34)).toEqual([]);
    expect(getSkills(GLOOP_WITH_LATE_SKILL_ID, 35)).toEqual([913001001]);
    expect(getSkills(GLOOP_WITH_EXTRA_SKILLS_ID, 1)).toEqual([913037001, 913337001, 913137001]);
    expect(getSkills(GLOOP_WITH_EXTRA_SKILLS_ID, 1, 9)).toEqual([
      913037002, 913337001, 913137002, 913237003, 913437003,
    ]);
    expect(FightUnitClass.getGloopSkill(GLOOP_WITH_EXTRA_SKILLS_ID, createPlayer(GLOOP_IDS))).toEqual([]);
  });

  it("include those of its wings and of the player's mounts", () => {
    const { WingsManager: wings, MountMgr: mounts } = fight.player;
    expect(hero.learnWingSkill()).toBe(false);
    expect(hero.learnSeniorWingSkill()).toBe(false);
    expect(hero.learnMountSkill()).toBe(true);
    const level = new GameGoods();
    level.Level = 3;
    wings.GloopToWing.add(GLOOP_IDS[0], WING_ID);
    wings.Wings.add(WING_ID, level);
    wings.WingToSeniorWing.add(WING_ID, SENIOR_WING_ID);
    mounts.BattleSkillMountIds.add(1, MOUNT_ID);
    expect(hero.learnWingSkill()).toBe(true);
    expect(hero.learnSeniorWingSkill()).toBe(true);
    expect(hero.learnMountSkill()).toBe(true);
    const learnedSkills = hero._attack_skills.map((skill) => [skill._skill_sid, skill._skill_level]);
    expect(learnedSkills).toEqual([
      [915101002, 2],
      [915901001, 1],
      [917001001, 1],
    ]);
    const { hero: next } = new TestFight(fight.player);
    expect(next._wingGroupId).toBe(WING_ID);
    expect(next._wingSeniorId).toEqual(100 * SENIOR_WING_ID + 1);
  });
});
