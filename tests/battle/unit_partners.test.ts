import { beforeAll, beforeEach, expect, it } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EDeathState } from "#scripts/battle/definitions/fight_enum";
import { GameGoods } from "#scripts/entity/roster_records";
import { GLOOPS, newPlayer } from "./field_fixture";
import { skillRow, stateRow, TestFight, useTables } from "./unit_fixture";

const PET = 11041001;
const PET_ATTACK = 912001001;
const TRICK = 914002001;
const STATE = 911001001;

let bout: TestFight;
let hero: FightUnit;
const partners = () => hero._unit_controller?._partner_list ?? [];

beforeAll(() =>
  useTables({
    SkillDataConfigData: [
      skillRow(PET_ATTACK, { BeginCD: 3 }),
      skillRow(TRICK, { GroupID: 914777, CastType: "ECastType_Passive", Aggression: -1 }),
    ],
    StateDataConfigData: [stateRow(STATE)],
  }),
);

beforeEach(() => {
  const player = newPlayer(GLOOPS);
  const pet = new GameGoods();
  pet.Level = 100;
  player.PartnerManager.Partners.add(PET, pet);
  for (const slot of [1, 3, 6]) player.PartnerManager.BattleRecord.add(slot, PET);
  player.PartnerManager.BattleRecord.add(2, PET + 1);
  player.AttackProp.Value = 10;
  bout = new TestFight(player);
  hero = bout.hero;
  hero.addPartnerUnit();
});

it("partners are created for the slots with the player's pets", () => {
  expect(partners().map((partner) => partner?._partner_id)).toEqual([
    PET,
    undefined,
    PET,
    undefined,
    undefined,
  ]);
  const [pet] = partners();
  expect(pet?._props).toMatchObject({ Hp: 1000, HpProp: 1000, OwnerId: hero._unit_id, MoveSpeed: 2 });
  expect(pet?._props.AttackValue).toBeCloseTo(10 * (99 * 0.045 + 0.2));
  expect([pet?.isPartner(), pet?.isPlayer(), bout.field._unit_counts[0]]).toEqual([true, false, 1]);
  expect([pet?.isSkillCooldown(PET_ATTACK), pet?.findSkill(PET_ATTACK)?._skill_level]).toEqual([true, 1]);
});

it("partners stand around their owner, whichever way it faces", () => {
  hero.setBornPos(1, 10);
  expect(partners().map((partner) => partner?._cur_pos)).toEqual([
    9.2,
    undefined,
    10.5,
    undefined,
    undefined,
  ]);
  hero.setBornPos(2, 10);
  const [first, , third] = partners();
  expect([first?._cur_pos, third?._cur_pos, third?.getParnterPos(4)]).toEqual([10.8, 9.5, 10.5]);
  expect([third?.getParnterPos(5), hero.getParnterPos(0)]).toEqual([-1, -1]);
});

it("living partners learn the skills that their owner passes on", () => {
  const [first, , third] = partners() as FightUnit[];
  third._unit_dead_state = EDeathState.EUnit_Dead;
  hero.addPartnerSkill(TRICK, 2);
  const knows = (unit?: FightUnit | null) => unit?.findSkillByGroupId(914777)?._skill_sid === TRICK;
  expect([first, third, hero.addOnePartnerUnit(4, PET)].map(knows)).toEqual([true, false, true]);
  hero.removePartnerSkill(TRICK);
  expect([first, hero.addOnePartnerUnit(1, PET)].map(knows)).toEqual([false, false]);
});

it("a partner that is removed loses its states", () => {
  const pet = partners()[2] as FightUnit;
  pet.addSkillState(STATE, null, 1, 0);
  expect(hero.removeParnterUnit(2)).toBe(pet);
  expect([pet._unit_states.length, partners()[2], bout.field.getFightUnit(pet._unit_id)]).toEqual([
    0,
    null,
    undefined,
  ]);
  expect(bout.clock.takeCalls("DelState").length).toBe(1);
  expect([hero.removeParnterUnit(2), hero.removeParnterUnit(7)]).toEqual([undefined, undefined]);
});
