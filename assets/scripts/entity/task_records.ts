import { byte, double, int, long, mapOf, number, plainMap, record, short, string } from "./record";

/** The player's progress in a quest. */
export class GameSimpleTask extends record("GameSimpleTask", {
  ID: int,
  count: int,
  /** Not 0 once the reward is claimed. */
  getReward: int,
  finishCount: int,
  finishTime: int,
}) {}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    GameSimpleTask: GameSimpleTask;
  }
}

/** The player's progress in the tutorial. */
export class GuideManager extends record("GuideManager", {
  /** All steps up to this one are done. */
  ID: number,
  /** JSON string; its `flag` holds the guide flags as bits. */
  Data: string,
}) {}

export class GameLoginSignManager extends record("GameLoginSignManager", {
  /** By day, 1 to 7. */
  Record: mapOf("LoginReward"),
  LastGetRewardTime: number,
  Version: number,
  /** Row ID of the second 7-Day Bonus in `ActivityConfigData`; 0 while the player has none. */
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
  /** Unix time in milliseconds. */
  SevenTaskUnLockTime: int,
  /** Unix time in seconds. */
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

/** Unix times in seconds, unless stated otherwise. */
export class TimeItem extends record("TimeItem", {
  /** Unix time in milliseconds. */
  dailyTaskResetTime: int,
  LastOfflineTime: int,
  LastLoginTime: int,
  CreateTime: int,
  CheckMasterySPTime: int,
  battlePassDayTaskTime: int,
  battlePassWeekTaskTime: int,
  celebrationTaskTime: int,
  /** Start of the player's journey to the Heavenly Palace. */
  westJourneyTime: int,
  LinkageCardWeekTaskTime: int,
  LinkageCardAchievementsTaskTime: int,
  AccountUidCreateTime: int,
  CropWateringCountResetTime: number,
  dailyWeekTaskResetTime: int,
  MainTroopResetTime: int,
}) {}
