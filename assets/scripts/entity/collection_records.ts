import { byte, int, mapOf, number, record, string } from "./record";

export class BlopAwakeningItem extends record("BlopAwakeningItem", {
  BlopId: int,
  SummonCount: int,
  /** Number of fragments added towards the next summon. */
  ProgressBar: int,
}) {}

export class ContractItem extends record("ContractItem", {
  /** Name of a fight property. */
  attr: string,
  /** The bonus, as a fraction. */
  value: number,
  /** 1: locked, so that the next signing keeps the bonus. */
  lockState: number,
}) {}

/** A page of pacts. */
export class ContractManager extends record("ContractManager", {
  /** Random bonuses by slot, which is a row of `ContractConfigData`. */
  ContractItems: mapOf("ContractItem"),
  GuaranteeMgr: mapOf("GuaranteeItem"),
  /** Number of times the player has signed the page. */
  Count: number,
  FixContractItems: mapOf("ContractItem"),
}) {}

export class DecorateRecord extends record("DecorateRecord", {
  ID: number,
  IsNew: number,
  ExpireAt: number,
}) {}

export class GameCollectionManager extends record("GameCollectionManager", {
  EquipUnits: mapOf("Unit"),
  SkillUnits: mapOf("Unit"),
  PartnerUnits: mapOf("Unit"),
  GloopUnits: mapOf("GloopUnit"),
  GloopUnitsState: number,
  WingUnits: mapOf("Unit"),
}) {}

export class GameDecorateManager extends record("GameDecorateManager", {
  UsingAvatar: number,
  UsingTitle: number,
  UsingBubble: number,
  /** Owned decorations. */
  Stats: mapOf("DecorateRecord"),
}) {}

/** A bond in the collection book: gloops that give a bonus together. */
export class GloopUnit extends record("GloopUnit", {
  UnitID: number,
  CurLevel: number,
  CanToLevel: number,
  GloopCount: number,
  TotalLevel: number,
}) {}

export class GuaranteeItem extends record("GuaranteeItem", {
  guarantee: number,
  count: number,
}) {}

/** A set of gear, pets, books or wings in the collection book. */
export class Unit extends record("Unit", {
  UnitID: int,
  UnitLevel: int,
  UnitLevelUp: int,
  UnitItems: mapOf("UnitItem"),
  UnitState: byte,
}) {}

export class UnitItem extends record("UnitItem", {
  ID: int,
  Level: int,
  LevelNeed: int,
}) {}
