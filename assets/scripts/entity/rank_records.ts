import { bigint, byte, int, long, number, record, short, string } from "./record";

export class ChampionRankScore extends record("ChampionRankScore", {
  Score: byte,
  /** Time of the score. If scores are equal, the earlier one ranks first. */
  UpdateTs: byte,
  /** Player ID; below 0 for a bot. */
  ID: short,
  Url: string,
  Name: string,
  BlopId: number,
  ServerId: number,
  RobotInfoId: number,
  GloopImage: string,
  UsingAvatar: number,
  WingGroupId: number,
  FashionId: number,
  BattleMountId: number,
  SeniorWingId: int,
}) {}

/** An entry in the arena's ranking. */
export class CommonRankScore extends record("CommonRankScore", {
  Score: byte,
  /** Time of the score. If scores are equal, the earlier one ranks first. */
  UpdateTs: byte,
  /** Player ID; below 0 for a bot. */
  ID: short,
  AccountId: short,
  Url: string,
  Name: string,
  fp: number,
  /** Server number, as a string. */
  Param1: string,
  Param2: string,
  GloopImage: string,
  UsingAvatar: number,
}) {}

export class ProgressRankInfo extends record("ProgressRankInfo", {
  Uid: number,
  /** Stage reached. The ranking is sorted by it. */
  Progress: number,
  UpdateTime: number,
  FightProp: number,
  ImageUrl: string,
  Name: string,
  BlopId: number,
  GloopImage: string,
  UsingAvatar: number,
  UsingTitle: number,
  UsingFashion: number,
  UsingWing: number,
  UsingMount: number,
  UsingSeniorWing: number,
}) {}

export class RankCounterItem extends record("RankCounterItem", {
  Counter: int,
  SendRewardStatus: int,
  LastCounter: int,
  ExtraData: long,
}) {}

export class RankDayItem extends record("RankDayItem", {
  ID: int,
  TodayScore: int,
  ResertTime: int,
}) {}

export class RankLock extends record("RankLock", {
  Status: int,
  UpdateTs: byte,
}) {}

export class RankScore extends record("RankScore", {
  Score: byte,
  UpdateTs: byte,
  ID: short,
}) {}

export class WorldBossPersonalRankInfo extends record("WorldBossPersonalRankInfo", {
  Uid: number,
  UpdateTime: number,
  FightProp: number,
  ImageUrl: string,
  Name: string,
  BlopId: number,
  WingGroupId: number,
  GloopImage: string,
  UsingAvatar: number,
  UsingTitle: number,
  BossDamage: bigint,
  UsingFashion: number,
  SeniorWingId: int,
}) {}
