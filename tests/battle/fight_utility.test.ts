import { describe, expect, it } from "vitest";
import type { FightField, FightUnit, SkillActionContext } from "#scripts/battle/definitions/battle_types";
import { FieldStateConfigData } from "#scripts/battle/definitions/field_state_config_data";
import { FightStatistics, FightStatisticsHelper } from "#scripts/battle/field/fight_statistics";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { recordHpData } from "#scripts/battle/unit/hp_record";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { createStageRow, useStages } from "./field_fixture";

describe("the stage table", () => {
  const rows = [
    createStageRow(1, { LastTime: 30, UnitIDs: "", PosesX: "10,11.5", HighLevel: 1, LowLevel: 5 }),
    createStageRow(2, { LastTime: -1, UnitIDs: "21001001;21001002", PosesX: "", HighLevel: 4, LowLevel: 9 }),
    createStageRow(3, { Type: 6, Stage: 2, HighLevel: 1, LowLevel: 5 }),
  ];
  const table = new FieldStateConfigData(rows);

  it("reads times in milliseconds and lists as numbers, even if the rows are read again", () => {
    for (const stages of [table, new FieldStateConfigData(rows)]) {
      expect(stages.getDataById(1)).toMatchObject({
        LastTime: 30_000,
        _unit_ids: [],
        _unit_poses: [10, 11.5],
      });
      const second = { LastTime: -1000, _unit_ids: [21001001, 21001002], _unit_poses: [] };
      expect(stages.getDataById(2)).toMatchObject(second);
    }
  });

  it("finds stages by fight type and level", () => {
    const getIds = (found: { ID: number }[]) => found.map((row) => row.ID);
    expect(getIds(table.findConfigsByType(1))).toEqual([1, 2]);
    expect(getIds(table.findConfigsByLevelType(3, 1))).toEqual([1]);
    expect(getIds(table.findConfigsByLevelType(5, 1))).toEqual([1, 2]);
    expect(table.findConfigsByType(99)).toEqual([]);
    expect(table.getStageById(3)).toBe(2);
    expect(table.getStageById(9)).toBeUndefined();
  });
});

describe("FightUtility", () => {
  it("knows the two sides of a fight", () => {
    expect([0, 1, 2, 3].map(FightUtility.isFightCorp)).toEqual([false, true, true, false]);
  });

  it("finds the skills of wings and mounts", () => {
    useStages([], {
      WingsAttributeConfigData: [{ ID: 703, SkillID_1: 915101001, SkillID_2: 0, SkillID_3: 915103001 }],
      SeniorWingConfigData: [{ ID: 802, Skill: 915901002 }],
      SeniorMountConfigData: [{ ID: 9, Skill: 0 }],
    } as unknown as LoadedTables);
    expect(FightUtility.getWingSkills(703)).toEqual([915101001, 915103001]);
    expect(FightUtility.getWingSkills(704)).toBeUndefined();
    expect(FightUtility.getSeniorWingSkill(8, 2)).toBe(915901002);
    expect(FightUtility.getSeniorWingSkill(8, 3)).toBe(0);
    expect(FightUtility.getMountSkillBySeniorId(9)).toBe(0);
    expect(FightUtility.getMountSkillBySeniorId(8)).toBe(0);
  });

  it("finds the living units of the same player", () => {
    const createUnit = (isPlayer: boolean, isDead = false) =>
      ({ isPlayer: () => isPlayer, isDead: () => isDead, _corp_id: 1 }) as FightUnit;
    const helper = createUnit(true);
    const gloop = createUnit(true);
    const fallen = createUnit(true, true);
    const monster = createUnit(false);
    const side = new Map([helper, gloop, fallen, monster].entries());
    const field = { _corp_units: [side, new Map()] } as unknown as FightField;
    for (const other of side.values()) other._fight_field = field;
    expect(FightUtility.getBattlePlayerAndAssistors(gloop)).toEqual([gloop, helper]);
    expect(FightUtility.getBattlePlayerAndAssistors(gloop, false)).toEqual([helper]);
    expect(FightUtility.getBattlePlayerAndAssistors(monster)).toEqual([monster]);
  });
});

it("health is recorded every half second, starting with full health", () => {
  const manager = new GameEventManager();
  const field = { _event_manager: manager, getFiedTime: () => manager._time_now };
  const props = { Hp: 40, HpProp: 100, SkillValueManager: { get: () => undefined } };
  const unit = {
    _fight_field: field,
    _props: props,
    _hp_record_data: null,
    closeHpRecord: () => {},
  } as unknown as FightUnit;
  recordHpData(unit);
  for (manager._time_now = 100; manager._time_now <= 1100; manager._time_now += 100) {
    props.Hp--;
    manager.raiseExpireEvent(manager._time_now);
  }
  expect(unit._hp_record_data).toEqual([
    { time: 0, hp: 100 },
    { time: 500, hp: 35 },
    { time: 1000, hp: 30 },
  ]);
});

it("a fight's statistics are added up by unit", () => {
  const statistics = new FightStatistics({} as FightField);
  const field = { getFightStatistics: () => statistics } as unknown as FightField;
  const context = {} as SkillActionContext;
  for (const damage of [5, 7]) FightStatisticsHelper.recordDamage(field, 1, 2, context, damage);
  FightStatisticsHelper.recordRecoverHp(field, 2, context, 3);
  expect(statistics.damage.get(1)).toBe(12);
  expect(statistics.damageTaken.get(2)).toBe(12);
  expect(statistics.recoveredHealth.get(2)).toBe(3);
});
