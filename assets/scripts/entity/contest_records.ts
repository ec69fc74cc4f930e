import { bytes, double, int, long, mapOf, number, plainMap, record, string } from "./record";

export class GameArenaInfo extends record("GameArenaInfo", {
  /** The season, which lasts a week, as the date of its Monday: YYMMDD. */
  CurrSeason: number,
  CurrLevel: number,
  CurrHiddenLevel: number,
  /** 0: no group this season. */
  CurrGroupId: number,
  /** By player ID; not 0 while the opponent can be challenged. */
  CurrChallengeList: plainMap,
  CurrScore: number,
  /** By time of the fight, in seconds. */
  BattleRecord: mapOf("GameArenaRecord"),
}) {}

export class GameArenaRecord extends record("GameArenaRecord", {
  TargetId: number,
  Result: number,
  /** Score won or lost by the player. */
  Score: number,
  /** 1: the player attacked, 2: the player defended. */
  Corp: number,
  BattleURL: string,
  /** 0: no revenge taken yet. */
  RevengeFlag: number,
  Statistics: bytes,
}) {}

export class GameChampionManager extends record("GameChampionManager", {
  SegmentId: number,
  CounterId: number,
  InitiaScore: number,
  Score: number,
  /** Number of the season. */
  Version: number,
  BlopId: number,
  /** Gloop ID by race position; 0: empty. */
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
  /** Number of the season. */
  Version: number,
  BlopId: number,
  /** By reward kind; 1 once claimed. */
  RewardStatus: plainMap,
  /** Number of ores mined, by score row ID. */
  RewardStatistics: plainMap,
}) {}

/** The player's round in the New Server Race. `EventId` and `Version` are 0 before the first one. */
export class GameProgressChampionManager extends record("GameProgressChampionManager", {
  EventId: number,
  SegmentId: number,
  CounterId: number,
  Version: number,
  BlopId: number,
  RewardStatus: number,
}) {}

export class GameWorldBossManager extends record("GameWorldBossManager", {
  /** ID of the stage with the current boss. */
  bossId: int,
  DmgRecord: double,
  LastRecordTime: long,
  LastBossId: int,
}) {}
