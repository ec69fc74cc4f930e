import { beforeAll, beforeEach, expect, it } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EDeathState } from "#scripts/battle/definitions/fight_enum";
import { GameGoods } from "#scripts/entity/roster_records";
import { createPlayer, GLOOP_IDS } from "./field_fixture";
import { createSkillRow, createStateRow, TestFight, useTables } from "./unit_fixture";

const PET_ID = 11041001;
const PET_ATTACK_ID = 912001001;
const PASSIVE_SKILL_ID = 914002001;
const STATE_ID = 911001001;

let fight: TestFight;
let hero: FightUnit;
const getPartners = () => hero._unit_controller?._partner_list ?? [];

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      createSkillRow(PET_ATTACK_ID, { BeginCD: 3 }),
      createSkillRow(PASSIVE_SKILL_ID, { GroupID: 914777, CastType: "ECastType_Passive", Aggression: -1 }),
    ],
    StateDataConfigData: [createStateRow(STATE_ID)],
  }),
);

beforeEach(() => {
  const player = createPlayer(GLOOP_IDS);
  const pet = new GameGoods();
  pet.Level = 100;
  player.PartnerManager.Partners.add(PET_ID, pet);
  for (const slot of [1, 3, 6]) player.PartnerManager.BattleRecord.add(slot, PET_ID);
  player.PartnerManager.BattleRecord.add(2, PET_ID + 1);
  player.AttackProp.Value = 10;
  fight = new TestFight(player);
  hero = fight.hero;
  hero.addPartnerUnit();
});

it("partners are created for the slots with the player's pets", () => {
  expect(getPartners().map((partner) => partner?._partner_id)).toEqual([
    PET_ID,
    undefined,
    PET_ID,
    undefined,
    undefined,
  ]);
  const [pet] = getPartners();
  expect(pet?._props).toMatchObject({ Hp: 1000, HpProp: 1000, OwnerId: hero._unit_id, MoveSpeed: 2 });
  expect(pet?._props.AttackValue).toBeCloseTo(10 * (99 * 0.045 + 0.2));
  expect(pet?.isPartner()).toBe(true);
  expect(pet?.isPlayer()).toBe(false);
  expect(fight.field._unit_counts[0]).toBe(1);
  expect(pet?.isSkillCooldown(PET_ATTACK_ID)).toBe(true);
  expect(pet?.findSkill(PET_ATTACK_ID)?._skill_level).toBe(1);
});

it("partners stand around their owner, whichever way it faces", () => {
  hero.setBornPos(1, 10);
  expect(getPartners().map((partner) => partner?._cur_pos)).toEqual([
    9.2,
    undefined,
    10.5,
    undefined,
    undefined,
  ]);
  hero.setBornPos(2, 10);
  const [first, , third] = getPartners();
  expect(first?._cur_pos).toBe(10.8);
  expect(third?._cur_pos).toBe(9.5);
  expect(third?.getParnterPos(4)).toBe(10.5);
  expect(third?.getParnterPos(5)).toBe(-1);
  expect(hero.getParnterPos(0)).toBe(-1);
});

it("living partners learn the skills that their owner passes on", () => {
  const [first, , third] = getPartners() as FightUnit[];
  third._unit_dead_state = EDeathState.EUnit_Dead;
  hero.addPartnerSkill(PASSIVE_SKILL_ID, 2);
  const knows = (unit?: FightUnit | null) =>
    unit?.findSkillByGroupId(914777)?._skill_sid === PASSIVE_SKILL_ID;
  expect([first, third, hero.addOnePartnerUnit(4, PET_ID)].map(knows)).toEqual([true, false, true]);
  hero.removePartnerSkill(PASSIVE_SKILL_ID);
  expect([first, hero.addOnePartnerUnit(1, PET_ID)].map(knows)).toEqual([false, false]);
});

it("a partner that is removed loses its states", () => {
  const pet = getPartners()[2] as FightUnit;
  pet.addSkillState(STATE_ID, null, 1, 0);
  expect(hero.removeParnterUnit(2)).toBe(pet);
  expect(pet._unit_states.length).toBe(0);
  expect(getPartners()[2]).toBe(null);
  expect(fight.field.getFightUnit(pet._unit_id)).toBeUndefined();
  expect(fight.clock.takeCalls("DelState").length).toBe(1);
  expect(hero.removeParnterUnit(2)).toBeUndefined();
  expect(hero.removeParnterUnit(7)).toBeUndefined();
});
