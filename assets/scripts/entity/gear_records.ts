import { int, mapOf, plainMap, record } from "./record";

export class GameEquipManager extends record("GameEquipManager", {
  WeaponPos: int,
  ArmorPos: int,
  /** By item id, weapons and armour. */
  Equips: mapOf("GameGoods"),
}) {}

export class GameMasteryManager extends record("GameMasteryManager", {
  /** Stage by talent node. */
  NodeStageMap: plainMap,
}) {}

export class GamePartnerManager extends record("GamePartnerManager", {
  /** Pet by position, 1 to 5; 0 leaves it empty. */
  BattleRecord: plainMap,
  /** By item id. */
  Partners: mapOf("GameGoods"),
}) {}

export class GameRemainsManager extends record("GameRemainsManager", {
  /** Relic by type, 1 to 7. */
  BattleRecord: plainMap,
  /** By relic id. */
  Remains: mapOf("GameGoods"),
}) {}

export class GameSkillManager extends record("GameSkillManager", {
  /** Book by position, 1 to 6; 0 leaves it empty. */
  WearSkillRecord: plainMap,
  WearRamainsRecord: plainMap,
  WearTreasureRecord: plainMap,
  /** Books by item id. */
  Skills: mapOf("GameGoods"),
  /** By skill group: the skill and its level. */
  takeEffectSkills: mapOf("GameGoods"),
}) {}
