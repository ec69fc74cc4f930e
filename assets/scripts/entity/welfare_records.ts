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
  /** Seconds. */
  lastGetFree: long,
}) {}

/** The growth fund of one chapter. */
export class GameChapterManager extends record("GameChapterManager", {
  unlockAll: number,
  /** Above 0 once the advanced fund was bought. */
  advancedBuyTime: number,
  /** By fund task, counted from 1 in each chapter. */
  taskStats: mapOf("WelfareRecord"),
}) {}

export class GameNewPlayerAccumulateRechargeMgr extends record("GameNewPlayerAccumulateRechargeMgr", {
  /** By tier; 0 ready to take, anything else taken. */
  ReceiveInfos: plainMap,
  EndTime: int,
  PeriodPay: double,
  /** Seconds. */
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
  /** Seconds; -1 never ends. */
  ExpirtionTime: number,
  /** Seconds; 0 is now. */
  NextGetRewardTime: number,
  LeftRewardCnt: number,
}) {}

export class WelfareRecord extends record("WelfareRecord", {
  GoodsId: number,
  /** In a fund: 0 not reached, 2 reward ready, 3 everything taken. */
  Status: number,
  LastTake: number,
}) {}
