import { bigint, int, mapOf, number, plainMap, record } from "./record";

/** The rewards for one level of the pass, by track. Not 0 once claimed. */
export class BattlePassItem extends record("BattlePassItem", {
  Normal: number,
  Advanced: number,
  Superior: number,
}) {}

/** The season pass. Items in the bag determine which tracks are open. */
export class GameBattlePassManager extends record("GameBattlePassManager", {
  /** Row ID of the current season's theme; 0 before the player's first season. */
  BattlePassId: number,
  /** Unix time in milliseconds. */
  StartTime: number,
  /** Unix time in milliseconds. */
  EndTime: number,
  /** By reward row ID. */
  BattlePassItems: mapOf("BattlePassItem"),
  /**
   * By the season's `lockItem`. `Level` is the level of the pass, `Count` the experience within that level.
   */
  Exps: mapOf("GameGoods"),
  /** Number of rewards claimed beyond the last level. */
  extraCount: number,
}) {}

export class WeekBattlePassManager extends record("WeekBattlePassManager", {
  Score: int,
  NextRefreshTs: bigint,
  /** Not 0 if the paid track was bought this week. */
  IsPaid: int,
  /** By level row ID; not 0 once claimed. */
  FreeRewardMap: plainMap,
  /** By level row ID; not 0 once claimed. */
  PayRewardMap: plainMap,
}) {}
