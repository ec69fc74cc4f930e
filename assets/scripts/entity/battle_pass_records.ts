import { bigint, int, mapOf, number, plainMap, record } from "./record";

/** Not 0 where the track's reward was taken. */
export class BattlePassItem extends record("BattlePassItem", {
  Normal: number,
  Advanced: number,
  Superior: number,
}) {}

/** The season pass. Which tracks are open follows from items in the bag. */
export class GameBattlePassManager extends record("GameBattlePassManager", {
  /** 0 without a season. */
  BattlePassId: number,
  /** Milliseconds. */
  StartTime: number,
  /** Milliseconds. */
  EndTime: number,
  /** By reward row. */
  BattlePassItems: mapOf("BattlePassItem"),
  /** By the season's `lockItem`: pass level, and in `Count` the experience in it. */
  Exps: mapOf("GameGoods"),
  /** Rewards taken beyond the last level. */
  extraCount: number,
}) {}

export class WeekBattlePassManager extends record("WeekBattlePassManager", {
  Score: int,
  NextRefreshTs: bigint,
  /** Not 0 when the paid track was bought this week. */
  IsPaid: int,
  /** By level row; not 0 once taken. */
  FreeRewardMap: plainMap,
  /** By level row; not 0 once taken. */
  PayRewardMap: plainMap,
}) {}
