import { expect, it } from "vitest";
import { FightField } from "#scripts/battle/field/fight_field";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import {
  createPlayer,
  createStageRow,
  FightClock,
  getSideUnits,
  prepareField,
  useStages,
} from "./field_fixture";

const LAMP_BOSS_ID = 21025001;

const createLevelRow = (ID: number, factor: number) => ({
  ID,
  BossATKPower: factor,
  BossHPPower: 10 * factor,
  LampATKPower: factor,
  LampHPPower: 10 * factor,
});

it.each([
  { fight: "the main line", id: AppConst.MainFieldType, attack: 2, hp: 3 },
  { fight: "a dungeon's second level", id: AppConst.DungeonTypeBossRushId, attack: 2 * 5, hp: 3 * 50 },
  {
    fight: "the lamp, with the first of its bars",
    id: AppConst.DungeonTypeLampId,
    attack: 2 * 5,
    hp: 3 * 10,
  },
  { fight: "a journey's second level", id: AppConst.WestJourneyId, attack: 2 * 7, hp: 3 * 8 },
])("a monster's strength depends on its stage and level: $fight", ({ id, attack, hp }) => {
  useStages([createStageRow(1, { UnitIDs: String(LAMP_BOSS_ID), ATKPower: 2, HPPower: 3 })], {
    ZonesAttPowerConfigData: [createLevelRow(1, 1), createLevelRow(2, 5)],
    WestJourneyRewardsConfigData: [{ ID: 2, DNTGATKPower: 7, DNTGHPPower: 8 }],
    NpcAttributeData: [{ ID: LAMP_BOSS_ID, Attack: 1, Hp: 1, Speed: 0, NPCType: 3 }],
  } as unknown as LoadedTables);
  const field = new FightField(5, new FightClock().manager);
  Object.assign(field, { _fight_id: id, _fight_level: 2 });
  const [monster] = getSideUnits(prepareField(field, createPlayer([19010001]), 1), 2);
  expect(monster._props.AttackValue).toEqual(attack);
  expect(monster._props.HpProp).toEqual(hp);
  expect(monster._props.Hp).toEqual(hp);
});
