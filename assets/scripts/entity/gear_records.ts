import { int, mapOf, plainMap, record } from "./record";

export class GameEquipManager extends record("GameEquipManager", {
  WeaponPos: int,
  ArmorPos: int,
  /** Weapons and armor, by item ID. */
  Equips: mapOf("GameGoods"),
}) {}

export class GameMasteryManager extends record("GameMasteryManager", {
  /** Stage by talent node ID. */
  NodeStageMap: plainMap,
}) {}

export class GamePartnerManager extends record("GamePartnerManager", {
  /** Pet by position, 1 to 5; 0: empty. */
  BattleRecord: plainMap,
  /** By item ID. */
  Partners: mapOf("GameGoods"),
}) {}

export class GameRemainsManager extends record("GameRemainsManager", {
  /** Relic by type, 1 to 7. */
  BattleRecord: plainMap,
  /** By relic ID. */
  Remains: mapOf("GameGoods"),
}) {}

export class GameSkillManager extends record("GameSkillManager", {
  /** Book by position, 1 to 6; 0: empty. */
  WearSkillRecord: plainMap,
  WearRamainsRecord: plainMap,
  WearTreasureRecord: plainMap,
  /** Books by item ID. */
  Skills: mapOf("GameGoods"),
  /** Skill and its level, by skill group. */
  takeEffectSkills: mapOf("GameGoods"),
}) {}
