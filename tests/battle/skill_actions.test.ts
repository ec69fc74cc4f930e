import { beforeAll, beforeEach, expect, it } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EContextType, EEventType } from "#scripts/battle/definitions/skill_enum";
import { createEventHandler, GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { parseActions } from "#scripts/battle/skill_script/script_list";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { createSkill } from "#scripts/battle/unit/hero";
import { GameGloop, GameGoods } from "#scripts/entity/roster_records";
import { createPlayer, GLOOP_IDS } from "./field_fixture";
import { createSkillRow, createStateRow, TestFight, useTables } from "./unit_fixture";

const ATTACK_SKILL_ID = 913501001;
const PASSIVE_SKILL_ID = 914502001;
const FIELD_SKILL_ID = 913503001;
const STUN_STATE_ID = 901001;
const DISPELLABLE_STATE_ID = 902001;
const STACKING_STATE_ID = 903001;
const BOOK_ID = 11051001;
const PET_ID = 11041001;
const EVENT_TYPE = EEventType.EEventType_SubstituteGotoBattle;

let fight: TestFight;
let hero: FightUnit;
let enemy: FightUnit;
let context: SkillActionContext;

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      createSkillRow(ATTACK_SKILL_ID),
      ...[PASSIVE_SKILL_ID, FIELD_SKILL_ID].map((id) =>
        createSkillRow(id, { CastType: "ECastType_Passive", Aggression: -1 }),
      ),
    ],
    StateDataConfigData: [
      createStateRow(STUN_STATE_ID, { StateType: "ESkillStateType_Stun" }),
      createStateRow(DISPELLABLE_STATE_ID, { RemoveStateTypes: 2 }),
      createStateRow(STACKING_STATE_ID, { OverLapMax: 3 }),
    ],
  }),
);

const createItem = (Level: number) => Object.assign(new GameGoods(), { Level });

beforeEach(() => {
  const player = createPlayer(GLOOP_IDS);
  player.AttackProp.Value = 12;
  player.GloopManager.add(
    GLOOP_IDS[0],
    Object.assign(new GameGloop(), { ID: GLOOP_IDS[0], Level: 1, Star: 4 }),
  );
  player.SkillManager.Skills.add(BOOK_ID, createItem(3));
  player.SkillManager.WearSkillRecord.add(1, BOOK_ID);
  player.PartnerManager.Partners.add(PET_ID, createItem(1));
  player.PartnerManager.BattleRecord.add(1, PET_ID);
  fight = new TestFight(player);
  ({ hero, enemy } = fight);
  hero.addPartnerUnit();
  hero.learnSkill(-1, createSkill(ATTACK_SKILL_ID, 1), 0);
  Object.assign(hero._props, { PartnerDmg: 1, SkillAddon: 1, CritDmgProp: 2, NormalDmgProp: 1 });
  context = new SkillActionContext(fight.field);
  context.reset(fight.field, hero._unit_id, EContextType.EContextType_Skill, ATTACK_SKILL_ID, enemy._unit_id);
});

/** Runs the statements of a table cell, and returns the last result. */
const run = (script: string, unit = hero) =>
  parseActions(script).reduce((_, action) => action.doSkillAction(unit, context), Number.NaN);
const undoScript = (script: string, unit = hero) => {
  for (const action of parseActions(script)) action.undoSkillAction(unit, context);
};
const getHealthValues = () => [hero._props.Hp, enemy._props.Hp];
const getStateIds = (unit: FightUnit) => unit._unit_states.map((state) => state._state_sid);

it.each<[script: string, value: number]>([
  ["GetCorp", 1],
  ["GetCorp,EUnitContext_Other", 2],
  ["GetGloop", GLOOP_IDS[0]],
  ["GetFightType", 1],
  ["GetGroupSkillID,913501", ATTACK_SKILL_ID],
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
  expect(run("GetUnit")).toEqual(hero._unit_id);
  expect(run("GetUnit,EUnitContext_Other")).toEqual(enemy._unit_id);
  expect(run("GetDmgWithPartners", enemy)).toBeCloseTo((0.2 + 1) * 10 * 2);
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
  expect(getHealthValues()).toEqual(left);
});

it("a fixed amount of damage counts toward the skill's total, and an attack's hits can be increased", () => {
  run("TargetDmg,5,EUnitContext_Other;TargetDmg,2,EUnitContext_Other");
  expect(run("GetSkillDmgSum")).toBe(7);
  const { _attack_id, _skill_context: origin } = fight.field.createUnitAttack(context);
  context._attack_id = _attack_id;
  run("SetDmgAddonTransiently,0.5,3");
  expect(origin._damage_addon_per).toBe(0.5);
  expect(origin._damage_addon_diff).toBe(3);
});

it("earlier health can be read while it is recorded", () => {
  run("RecordHpData");
  fight.wait(1000);
  hero.setHP(40);
  fight.wait(1000);
  expect(run("GetHpFormerly,1.5")).toBe(100);
  expect(run("GetHpFormerly,0")).toBe(40);
  undoScript("RecordHpData");
  expect(run("GetHpFormerly,0")).toBe(0);
});

it("cooldowns can be cleared, and changed by a share and by seconds", () => {
  const getRemainingCooldown = () =>
    (hero._skill_cooldowns.get(ATTACK_SKILL_ID) ?? 0) - fight.field.getFiedTime();
  const begin = () => hero._skill_cooldowns.set(ATTACK_SKILL_ID, fight.field.getFiedTime() + 8000);
  hero._self_skill_id = ATTACK_SKILL_ID;
  for (const [script, left] of [
    [`ChangeCD,${ATTACK_SKILL_ID},-0.1,-2,0`, 5000],
    ["RandomChangeCD,1,0,-2", 6000],
    [`ClearCD,${ATTACK_SKILL_ID}`, 0],
  ] as const) {
    begin();
    run(script);
    expect(Math.max(0, getRemainingCooldown()), script).toBe(left);
  }
});

it("events reach their listeners, from a unit and from its pets", () => {
  const events: number[] = [];
  const [pet] = (hero._unit_controller?._partner_list ?? []) as FightUnit[];
  for (const key of [9, pet._unit_id])
    createEventHandler(fight.field._event_manager, new GameEvent(EVENT_TYPE, key, 0), fight.field, () => {
      events.push(key);
    });
  run("RaiseEvent,EEventType_SubstituteGotoBattle,9,0");
  run("RaisePartnersEvent,EEventType_SubstituteGotoBattle,1,0");
  fight.wait(100);
  expect(events).toEqual([9, pet._unit_id]);
});

it("pets and a whole side learn skills, and forget them when the script is undone", () => {
  const [pet] = (hero._unit_controller?._partner_list ?? []) as FightUnit[];
  const knows = (unit: FightUnit, skill: number) => Boolean(unit.findSkill(skill));
  run(`AddParnterSkill,${PASSIVE_SKILL_ID},1`);
  expect(knows(pet, PASSIVE_SKILL_ID)).toBe(true);
  undoScript(`AddParnterSkill,${PASSIVE_SKILL_ID},1`);
  expect(knows(pet, PASSIVE_SKILL_ID)).toBe(false);

  const getAuraStates = () => [hero, enemy].map((unit) => knows(unit, FIELD_SKILL_ID));
  run(`AddFieldSkill,${FIELD_SKILL_ID},FieldCorp_Other`);
  expect(getAuraStates()).toEqual([false, true]);
  run(`RemoveFieldSkill,${FIELD_SKILL_ID},FieldCorp_Other`);
  expect(getAuraStates()).toEqual([false, false]);
  run(`AddFieldSkill,${FIELD_SKILL_ID},FieldCorp_Self;UndoRemoveFieldSkill,${FIELD_SKILL_ID},FieldCorp_Self`);
  expect(getAuraStates()).toEqual([true, false]);
  undoScript(`UndoRemoveFieldSkill,${FIELD_SKILL_ID},FieldCorp_Self`);
  expect(getAuraStates()).toEqual([false, false]);
});

it("states are counted, and removed by ID, by type, at random, and with the script", () => {
  const curse = `AddState,0,${DISPELLABLE_STATE_ID},9`;
  run(
    `AddState,0,${STACKING_STATE_ID},9;AddState,0,${STACKING_STATE_ID},9;AddState,0,${STUN_STATE_ID},9;${curse}`,
  );
  expect(run(`GetStateOverlap,${STACKING_STATE_ID}`)).toBe(2);
  expect(run(`GetStateOverlap,${DISPELLABLE_STATE_ID}`)).toBe(1);
  run("RemoveStateByType,ESkillStateType_Stun");
  expect(getStateIds(hero)).toEqual([STACKING_STATE_ID, STACKING_STATE_ID, DISPELLABLE_STATE_ID]);
  expect(run("RandomRemoveStateByDispelType,2,1")).toBe(1);
  expect(run("RandomRemoveStateByDispelType,2,1")).toBe(0);
  expect(getStateIds(hero)).toEqual([STACKING_STATE_ID, STACKING_STATE_ID]);
  run(`RemoveState,0,${STACKING_STATE_ID}`);
  expect(getStateIds(hero)).toEqual([]);
  run(`${curse};UndoRemoveState,${DISPELLABLE_STATE_ID}`);
  expect(getStateIds(hero)).toEqual([DISPELLABLE_STATE_ID]);
  undoScript(`UndoRemoveState,${DISPELLABLE_STATE_ID}`);
  expect(getStateIds(hero)).toEqual([]);
});
