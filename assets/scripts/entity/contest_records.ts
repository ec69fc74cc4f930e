import { bytes, double, int, long, mapOf, number, plainMap, record, string } from "./record";

export class GameArenaInfo extends record("GameArenaInfo", {
  /** The date of the week's Monday as YYMMDD. */
  CurrSeason: number,
  CurrLevel: number,
  CurrHiddenLevel: number,
  /** 0 without a group this season. */
  CurrGroupId: number,
  /** By player id; not 0 while that opponent may be challenged. */
  CurrChallengeList: plainMap,
  CurrScore: number,
  /** By time. */
  BattleRecord: mapOf("GameArenaRecord"),
}) {}

export class GameArenaRecord extends record("GameArenaRecord", {
  TargetId: number,
  Result: number,
  /** What the player won or lost. */
  Score: number,
  /** 1 when the player attacked, 2 when defending. */
  Corp: number,
  BattleURL: string,
  /** 0 while no revenge was taken. */
  RevengeFlag: number,
  Statistics: bytes,
}) {}

export class GameChampionManager extends record("GameChampionManager", {
  SegmentId: number,
  CounterId: number,
  InitiaScore: number,
  Score: number,
  /** The season. */
  Version: number,
  BlopId: number,
  /** Gloop id by race position; 0 leaves it empty. */
  BattleBlop: plainMap,
  /** By reward kind; 1 once claimed. */
  RewardStatus: plainMap,
  LastBattleId: number,
  MaxScore: number,
  IsFirst: number,
  NextChallengeTs: number,
}) {}

export class GameMineChampionManager extends record("GameMineChampionManager", {
  SegmentId: number,
  CounterId: number,
  Score: number,
  /** The season. */
  Version: number,
  BlopId: number,
  /** By reward kind; 1 once claimed. */
  RewardStatus: plainMap,
  /** Ores mined, by score row. */
  RewardStatistics: plainMap,
}) {}

/** An event is open only while `EventId` and `Version` are both above 0. */
export class GameProgressChampionManager extends record("GameProgressChampionManager", {
  EventId: number,
  SegmentId: number,
  CounterId: number,
  Version: number,
  BlopId: number,
  RewardStatus: number,
}) {}

export class GameWorldBossManager extends record("GameWorldBossManager", {
  /** The boss stage's field id. */
  bossId: int,
  DmgRecord: double,
  LastRecordTime: long,
  LastBossId: int,
}) {}
