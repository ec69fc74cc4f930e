import { byte, double, int, long, mapOf, number, plainMap, record, short, string } from "./record";

/** A task on offer. */
export class GameSimpleTask extends record("GameSimpleTask", {
  ID: int,
  count: int,
  /** Not 0 once the reward was claimed. */
  getReward: int,
  finishCount: int,
  finishTime: int,
}) {}

/** How far the player is in the tutorial. */
export class GuideManager extends record("GuideManager", {
  /** Steps up to this one are done. */
  ID: number,
  /** JSON text; its `flag` holds the guide flags as bits. */
  Data: string,
}) {}

export class GameLoginSignManager extends record("GameLoginSignManager", {
  /** By day, 1 to 7. */
  Record: mapOf("LoginReward"),
  LastGetRewardTime: number,
  Version: number,
  /** The edition now valid. */
  ActId: number,
}) {}

export class LoginReward extends record("LoginReward", {
  LoginDays: short,
  /** 0 not reached, 1 claimable, 2 claimed. */
  State: byte,
}) {}

export class LoginRewardRecord extends record("LoginRewardRecord", {
  Record: mapOf("LoginReward"),
  LastGetRewardTime: long,
}) {}

export class SevenTaskManager extends record("SevenTaskManager", {
  /** Progress points. */
  Count: int,
  /** By reward row; not 0 once claimed. */
  Status: plainMap,
  /** Milliseconds. */
  SevenTaskUnLockTime: int,
  /** Seconds. */
  EndTime: int,
  Version: string,
}) {}

export class TaskCountItem extends record("TaskCountItem", {
  MineResearch: int,
  BlopLevel: int,
  DestroyMineBox: int,
  WatchAdSum: int,
  FlyBoxSum: int,
  BlessSum: int,
  rechargeValue: int,
  RechargeValueDouble: double,
}) {}

/** In seconds, unless told otherwise. */
export class TimeItem extends record("TimeItem", {
  /** Milliseconds. */
  dailyTaskResetTime: int,
  LastOfflineTime: int,
  LastLoginTime: int,
  CreateTime: int,
  CheckMasterySPTime: int,
  battlePassDayTaskTime: int,
  battlePassWeekTaskTime: int,
  celebrationTaskTime: int,
  /** When the player's heaven-palace journey began. */
  westJourneyTime: int,
  LinkageCardWeekTaskTime: int,
  LinkageCardAchievementsTaskTime: int,
  AccountUidCreateTime: int,
  CropWateringCountResetTime: number,
  dailyWeekTaskResetTime: int,
  MainTroopResetTime: int,
}) {}
