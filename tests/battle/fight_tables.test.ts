import { expect, it } from "vitest";
import {
  SkillDataConfigData,
  StateDataConfigData,
  UnitDataConfigData,
} from "#scripts/battle/definitions/fight_tables";
import { GloopHandBookData, type GloopRow } from "#scripts/battle/definitions/gloop_hand_book_data";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { createSkillRow, createStateRow } from "./unit_fixture";

it("a skill's row is converted for fights, and can be converted again", () => {
  const row = createSkillRow(910001001, {
    CoolDown: 1.5,
    RangMinTime: 0.2,
    ParamDamage: "4.5",
    AttackActions: "SetNum,1,20;SetNum,2,(GetNum,1);",
    AttackerConditions: "Cmp,(GetNum,1),==,20",
    SkinId: "skill_bonk;skill_star",
  });
  for (let i = 0; i < 2; i++) {
    const skill = new SkillDataConfigData([row]).getDataById(row.ID);
    expect(skill).toMatchObject({
      CoolDown: 1500,
      RangMinTime: 200,
      SkinId: "skill_bonk",
      _skin_ids: ["skill_bonk", "skill_star"],
      AttackActions: "",
    });
    expect(skill?._param_damage.length).toBe(1);
    expect(skill?._attack_actions.length).toBe(2);
    expect(skill?._attacker_conditions.length).toBe(1);
  }
});

it.each([
  { cell: "", mode: 255 },
  { cell: "EUnitType_Swimming", mode: 255 },
  { cell: " EUnitType_Ground|EUnitType_Air ", mode: 3 },
])("the damage mode '$cell' of a skill becomes the bits $mode", ({ cell, mode }) => {
  expect(
    new SkillDataConfigData([createSkillRow(1, { DamageMode: cell })]).getDataById(1)?._damage_mode,
  ).toBe(mode);
});

it("a state's flags become bits, and an unknown flag becomes the first bit", () => {
  const toBits = (...positions: number[]) => positions.reduce((bits, position) => bits | (1 << position), 0);
  const states = new StateDataConfigData([
    createStateRow(1, {
      ImmuneType: "EStateImmuneType_frozen|EStateImmuneType_stun|EStateImmuneType_fly|EStateImmuneType_back",
      ControlFlags: "EControlFlag_NotMove|EControlFlag_NotDance",
      ShowParam: '{"y":120}',
    }),
    createStateRow(2, { ShowParam: "{y", StateType: "ESkillStateType_Dot" }),
  ]);
  const [first, second] = states.cfgs;
  expect(first._immune_flags).toEqual(toBits(14, 16, 24, 25));
  expect(first._control_flags).toEqual(toBits(0, 1));
  expect(first.ShowParam).toEqual({ y: 120 });
  expect(second.ShowParam).toBeUndefined();
  expect(states.isBuff(first)).toBe(true);
  expect(states.isDebuff(second)).toBe(true);
});

it("a unit's skills are read as numbers", () => {
  const row = { ID: 1, UnitType: "EUnitType_Building", Profession: "EProfession_Parnter", AiRaduis: 20 };
  const units = new UnitDataConfigData([
    { ...row, Skills: "911101001;911102001" },
    { ...row, ID: 2, Skills: "" },
  ] as TableRow<"UnitDataConfigData">[]);
  expect(units.getDataById(1)).toMatchObject({
    _unit_type: 4,
    _profession: 1,
    _skills: [911101001, 911102001],
    Skills: "",
  });
  expect(units.getDataById(2)?._skills).toEqual([]);
});

it("the handbook counts a gloop's extra skills after its passive ones", () => {
  const handbook = new GloopHandBookData([
    {
      ID: 19010037,
      noumenonId: 11061037,
      selfpassiveSkillID: [913137, 913138],
      selfextraSkillID: [913202, 913402],
      skill: ["AttackProp: 5%:3"],
      skillUnlock: [25],
    } as unknown as GloopRow,
  ]);
  const indexed = [1, 3, 4].map((index) => handbook.getExtraSkillIdByIndex(19010037, index));
  expect(indexed).toEqual([0, 913202001, 913402001]);
  expect(handbook.getExtraSkillData(19010037).at(-1)).toEqual({ skillId: 913402001, extraIndex: 4 });
  const bonus = { prop: "AttackProp", add: "5%", skillProp: "AttackProp:5%:3", unlock: 25 };
  expect(handbook.getSkillData(19010037)).toEqual([bonus]);
  expect(handbook.getDataByItemId("11061037")?.ID).toBe(19010037);
  expect(handbook.getDataByItemId(1)).toBeUndefined();
  expect(handbook.getSkillData(1)).toEqual([]);
  expect(handbook.getMaxLevel(1)).toBe(0);
  expect(handbook.getExtraSkillData(1)).toEqual([]);
});
