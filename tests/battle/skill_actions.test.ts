import { beforeAll, beforeEach, expect, it } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EContextType, EEventType } from "#scripts/battle/definitions/skill_enum";
import { createEventHandler, GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { parseActions } from "#scripts/battle/skill_script/script_list";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { createSkill } from "#scripts/battle/unit/hero";
import { GameGloop, GameGoods } from "#scripts/entity/roster_records";
import { GLOOPS, newPlayer } from "./field_fixture";
import { skillRow, stateRow, TestFight, useTables } from "./unit_fixture";

const BLOW = 913501001;
const TRICK = 914502001;
const AURA = 913503001;
const STUN = 901001;
const CURSE = 902001;
const PILED = 903001;
const BOOK = 11051001;
const PET = 11041001;
const EVENT_TYPE = EEventType.EEventType_SubstituteGotoBattle;

let bout: TestFight;
let hero: FightUnit;
let foe: FightUnit;
let context: SkillActionContext;

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      skillRow(BLOW),
      ...[TRICK, AURA].map((id) => skillRow(id, { CastType: "ECastType_Passive", Aggression: -1 })),
    ],
    StateDataConfigData: [
      stateRow(STUN, { StateType: "ESkillStateType_Stun" }),
      stateRow(CURSE, { RemoveStateTypes: 2 }),
      stateRow(PILED, { OverLapMax: 3 }),
    ],
  }),
);

const createItem = (Level: number) => Object.assign(new GameGoods(), { Level });

beforeEach(() => {
  const player = newPlayer(GLOOPS);
  player.AttackProp.Value = 12;
  player.GloopManager.add(GLOOPS[0], Object.assign(new GameGloop(), { ID: GLOOPS[0], Level: 1, Star: 4 }));
  player.SkillManager.Skills.add(BOOK, createItem(3));
  player.SkillManager.WearSkillRecord.add(1, BOOK);
  player.PartnerManager.Partners.add(PET, createItem(1));
  player.PartnerManager.BattleRecord.add(1, PET);
  bout = new TestFight(player);
  ({ hero, enemy: foe } = bout);
  hero.addPartnerUnit();
  hero.learnSkill(-1, createSkill(BLOW, 1), 0);
  Object.assign(hero._props, { PartnerDmg: 1, SkillAddon: 1, CritDmgProp: 2, NormalDmgProp: 1 });
  context = new SkillActionContext(bout.field);
  context.reset(bout.field, hero._unit_id, EContextType.EContextType_Skill, BLOW, foe._unit_id);
});

/** Runs the statements of a table cell, and returns the last result. */
const run = (script: string, unit = hero) =>
  parseActions(script).reduce((_, action) => action.doSkillAction(unit, context), Number.NaN);
const undoScript = (script: string, unit = hero) => {
  for (const action of parseActions(script)) action.undoSkillAction(unit, context);
};
const healthValues = () => [hero._props.Hp, foe._props.Hp];
const stateIds = (unit: FightUnit) => unit._unit_states.map((state) => state._state_sid);

it.each<[script: string, value: number]>([
  ["GetCorp", 1],
  ["GetCorp,EUnitContext_Other", 2],
  ["GetGloop", GLOOPS[0]],
  ["GetFightType", 1],
  ["GetGroupSkillID,913501", BLOW],
  ["GetGroupSkillID,913999", 0],
  ["GetTriggerSkillID,913501", 1],
  ["GetTriggerSkillID,913999", 0],
  ["GetBagItemSkillID,11051001", 914001003],
  ["GetBagItemSkillIDQuality,0", 914001003],
  ["GetWearSkillGroupID,0", 914001],
  ["GetGloopStar,19010001", 4],
  ["GetPartnerTypeCount,1", 1],
  ["GetPartnerTypeCount,2", 0],
  ["GetProp,AttackProp", 12],
  ["GetFieldMemb,_fight_id", 1],
  ["GetFieldMemb,_cur_pos,1", 5],
  ["GetPartnersAttack", 2],
  ["GetAttackStage", 1],
])("%s returns %d", (script, value) => {
  expect(run(script)).toBeCloseTo(value);
});

it("`GetUnit` returns a unit's ID, and `GetDmgWithPartners` the damage that its critical hit would do", () => {
  expect([run("GetUnit"), run("GetUnit,EUnitContext_Other")]).toEqual([hero._unit_id, foe._unit_id]);
  expect(run("GetDmgWithPartners", foe)).toBeCloseTo((0.2 + 1) * 10 * 2);
  expect(run("GetSelfSkillGroupId")).toBe(Math.floor(hero.getSelfSkillId() / 1000));
});

it.each<[script: string, hero: number, foe: number]>([
  ["TargetDmg,5,EUnitContext_Other", 100, 15],
  ["TargetDmg,5,EUnitContext_Other;AddHPWithoutRecover,3,EUnitContext_Other", 100, 18],
  ["Autotomy,4", 96, 20],
  ["Autotomy,400,30", 30, 20],
  ["RawDmg,2,1,0.1", 80, 20],
  ["Kill,EUnitContext_Other", 100, 0],
])("%s leaves %d and %d health", (script, ...left) => {
  run(script);
  expect(healthValues()).toEqual(left);
});

it("a fixed amount of damage counts toward the skill's total, and an attack's hits can be increased", () => {
  run("TargetDmg,5,EUnitContext_Other;TargetDmg,2,EUnitContext_Other");
  expect(run("GetSkillDmgSum")).toBe(7);
  const { _attack_id, _skill_context: origin } = bout.field.createUnitAttack(context);
  context._attack_id = _attack_id;
  run("SetDmgAddonTransiently,0.5,3");
  expect([origin._damage_addon_per, origin._damage_addon_diff]).toEqual([0.5, 3]);
});

it("earlier health can be read while it is recorded", () => {
  run("RecordHpData");
  bout.wait(1000);
  hero.setHP(40);
  bout.wait(1000);
  expect([run("GetHpFormerly,1.5"), run("GetHpFormerly,0")]).toEqual([100, 40]);
  undoScript("RecordHpData");
  expect(run("GetHpFormerly,0")).toBe(0);
});

it("cooldowns can be cleared, and changed by a share and by seconds", () => {
  const remainingCooldown = () => (hero._skill_cooldowns.get(BLOW) ?? 0) - bout.field.getFiedTime();
  const begin = () => hero._skill_cooldowns.set(BLOW, bout.field.getFiedTime() + 8000);
  hero._self_skill_id = BLOW;
  for (const [script, left] of [
    [`ChangeCD,${BLOW},-0.1,-2,0`, 5000],
    ["RandomChangeCD,1,0,-2", 6000],
    [`ClearCD,${BLOW}`, 0],
  ] as const) {
    begin();
    run(script);
    expect([script, Math.max(0, remainingCooldown())]).toEqual([script, left]);
  }
});

it("events reach their listeners, from a unit and from its pets", () => {
  const events: number[] = [];
  const [pet] = (hero._unit_controller?._partner_list ?? []) as FightUnit[];
  for (const key of [9, pet._unit_id])
    createEventHandler(bout.field._event_manager, new GameEvent(EVENT_TYPE, key, 0), bout.field, () => {
      events.push(key);
    });
  run("RaiseEvent,EEventType_SubstituteGotoBattle,9,0");
  run("RaisePartnersEvent,EEventType_SubstituteGotoBattle,1,0");
  bout.wait(100);
  expect(events).toEqual([9, pet._unit_id]);
});

it("pets and a whole side learn skills, and forget them when the script is undone", () => {
  const [pet] = (hero._unit_controller?._partner_list ?? []) as FightUnit[];
  const knows = (unit: FightUnit, skill: number) => Boolean(unit.findSkill(skill));
  run(`AddParnterSkill,${TRICK},1`);
  expect(knows(pet, TRICK)).toBe(true);
  undoScript(`AddParnterSkill,${TRICK},1`);
  expect(knows(pet, TRICK)).toBe(false);

  const aura = () => [hero, foe].map((unit) => knows(unit, AURA));
  run(`AddFieldSkill,${AURA},FieldCorp_Other`);
  expect(aura()).toEqual([false, true]);
  run(`RemoveFieldSkill,${AURA},FieldCorp_Other`);
  expect(aura()).toEqual([false, false]);
  run(`AddFieldSkill,${AURA},FieldCorp_Self;UndoRemoveFieldSkill,${AURA},FieldCorp_Self`);
  expect(aura()).toEqual([true, false]);
  undoScript(`UndoRemoveFieldSkill,${AURA},FieldCorp_Self`);
  expect(aura()).toEqual([false, false]);
});

it("states are counted, and removed by ID, by type, at random, and with the script", () => {
  const curse = `AddState,0,${CURSE},9`;
  run(`AddState,0,${PILED},9;AddState,0,${PILED},9;AddState,0,${STUN},9;${curse}`);
  expect([run(`GetStateOverlap,${PILED}`), run(`GetStateOverlap,${CURSE}`)]).toEqual([2, 1]);
  run("RemoveStateByType,ESkillStateType_Stun");
  expect(stateIds(hero)).toEqual([PILED, PILED, CURSE]);
  expect([run("RandomRemoveStateByDispelType,2,1"), run("RandomRemoveStateByDispelType,2,1")]).toEqual([
    1, 0,
  ]);
  expect(stateIds(hero)).toEqual([PILED, PILED]);
  run(`RemoveState,0,${PILED}`);
  expect(stateIds(hero)).toEqual([]);
  run(`${curse};UndoRemoveState,${CURSE}`);
  expect(stateIds(hero)).toEqual([CURSE]);
  undoScript(`UndoRemoveState,${CURSE}`);
  expect(stateIds(hero)).toEqual([]);
});
