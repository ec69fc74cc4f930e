import { expect, it } from "vitest";
import { GameEntity } from "#scripts/entity/game_entity";
import { addGloop } from "#server/game/bag";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "./new_player";

const SWORD_IDS = [11031001, 11031002, 11031003];

it("raises a unit of the book to the level that its items allow, when the book is unlocked", () => {
  const player = createNewPlayer();
  const { record } = player;
  const addUnit = (ID: number, Level: number) =>
    record.EquipManager.Equips.add(ID, Object.assign(new GameEntity.GameGoods(), { ID, Level }));
  const enhance = () => sendRequest(player, "CollectionEnhance", { UnitType: "equip", UnitID: 1001 }).Code;
  const getUnit = () => record.CollectionMgr.EquipUnits.get(1001);
  addUnit(SWORD_IDS[0], 35);
  addUnit(SWORD_IDS[1], 21);
  settle(player);
  expect(getUnit()).toMatchObject({ UnitState: 0, UnitLevelUp: 0 });
  expect(enhance()).toBe(Code.Locked);
  record.MaxProgress = 220102056;
  expect(enhance()).toBe(Code.TooFewItems);
  addUnit(SWORD_IDS[2], 100);
  settle(player);
  const before = record.AttackProp.Value;
  expect(enhance()).toBe(Code.Ok);
  expect(getUnit()).toMatchObject({ UnitState: 1, UnitLevel: 2 });
  expect(getUnit()?.UnitItems.get(SWORD_IDS[1])).toMatchObject({ Level: 21, LevelNeed: 30 });
  expect(record.AttackProp.Value).toBeGreaterThan(before * 1.03);
  expect(enhance()).toBe(Code.TooFewItems);
  expect(sendRequest(player, "CollectionEnhance", { UnitID: 9 }).Code).toBe(Code.IllegalParameter);
});

it("raises a bond by the levels of its gloops, if the player owns all of them", () => {
  const player = createNewPlayer();
  const { record } = player;
  const enhance = () => sendRequest(player, "GloopCollectionEnhance", { UnitID: 2 }).Code;
  addGloop(record, 19010002);
  const [tonk] = record.GloopManager.values().slice(-1);
  tonk.Level = 50;
  expect(enhance()).toBe(Code.Locked);
  addGloop(record, 19010003);
  expect(enhance()).toBe(Code.TooFewItems);
  addGloop(record, 19010004);
  settle(player);
  expect(enhance()).toBe(Code.Ok);
  expect(record.CollectionMgr.GloopUnits.get(2)).toMatchObject({
    CurLevel: 3,
    GloopCount: 2,
    TotalLevel: 51,
  });
});
