import { double, int, long, mapOf, number, plainMap, record, string } from "./record";

export class GameAccumulateManger extends record("GameAccumulateManger", {
  lastGetFree: number,
  todayPay: number,
  todayPayRefresh: number,
  payDays: number,
  lastAccumulate: number,
  lastCircleEnd: number,
  Stats: mapOf("WelfareRecord"),
  round: number,
}) {}

export class GameAccumulateRechargeMgr extends record("GameAccumulateRechargeMgr", {
  Version: int,
  ReceiveInfos: plainMap,
  PeriodPay: double,
  EndTime: int,
  /** Unix time in seconds. */
  lastGetFree: long,
}) {}

/** The player's progress in a chapter of the Gloop Guide. */
export class GameChapterManager extends record("GameChapterManager", {
  unlockAll: number,
  /** Time at which the chapter's pass was bought, in seconds; 0 if it wasn't. */
  advancedBuyTime: number,
  /** By number of the reward, starting at 1 in each chapter. */
  taskStats: mapOf("WelfareRecord"),
}) {}

export class GameNewPlayerAccumulateRechargeMgr extends record("GameNewPlayerAccumulateRechargeMgr", {
  /** By tier. 0: claimable, otherwise claimed. */
  ReceiveInfos: plainMap,
  EndTime: int,
  PeriodPay: double,
  /** Unix time in seconds. */
  lastGetFree: long,
  Version: string,
}) {}

export class GameWelfareManager extends record("GameWelfareManager", {
  lastGetFree: number,
  lastBuy60: number,
  lastReset: number,
  Stats: mapOf("WelfareRecord"),
}) {}

export class PrivilegeItem extends record("PrivilegeItem", {
  /** Unix time in seconds; -1: never expires. */
  ExpirtionTime: number,
  /** Unix time in seconds; 0: now. */
  NextGetRewardTime: number,
  LeftRewardCnt: number,
}) {}

export class WelfareRecord extends record("WelfareRecord", {
  GoodsId: number,
  /** In the Gloop Guide: 0 locked, 1 reached without the pass that it requires, 2 claimable, 3 claimed. */
  Status: number,
  LastTake: number,
}) {}
