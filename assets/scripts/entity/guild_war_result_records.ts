/*
 * Carries what comes out of a guild war, namely rankings, fight results and reports, along with
 * the sign-ups, which are grouped into subsets. Rankings and settlements share `GvGRankUnit`, so a
 * change to its fields affects both.
 */
import { bigint, bytes, int, mapOf, number, plainMap, record, string, uint } from "./record";

export class GVGBroadCastEnd extends record("GVGBroadCastEnd", {
  BroadCastEnd: mapOf("GvGSettlement"),
}) {}

export class GVGData extends record("GVGData", {
  GameGVGData: mapOf("GVGSubsetData"),
}) {}

/**
 * With no element class given, the member is a `GameMap` of plain values rather than a map of
 * records.
 */
export class GVGPairData extends record("GVGPairData", {
  PairData: plainMap,
}) {}

/**
 * `Statistics` is undefined until set, unlike `URL`, which is then "", and `Result`, which is then
 * 0.
 */
export class GVGPVPRET extends record("GVGPVPRET", {
  AttackID: bigint,
  DefendID: bigint,
  Result: int,
  URL: string,
  AttackArray: mapOf("GloopWithHp"),
  DefendArray: mapOf("GloopWithHp"),
  /** Encoded with MessagePack. */
  Statistics: bytes,
}) {}

export class GVGRank extends record("GVGRank", {
  GVGId: int,
  Type: int,
  GameGVGRank: mapOf("GvGRankUnit"),
}) {}

/**
 * Used for guilds and players alike. Fields that an entry leaves unset read as 0 or "", never as
 * undefined.
 */
export class GvGRankUnit extends record("GvGRankUnit", {
  ID: bigint,
  Score: int,
  KillPlayerNum: int,
  KillCityNum: int,
  GuildId: uint,
  Name: string,
  image_url: string,
  ServerID: int,
  Level: int,
  GuildIcon: uint,
  gloop_image: string,
  ScoreUpdateTime: number,
}) {}

export class GvGReport extends record("GvGReport", {
  GameGVGReport: mapOf("GVGReportUnit"),
}) {}

export class GVGReportGloop extends record("GVGReportGloop", {
  ID: int,
  Level: int,
  State: int,
}) {}

/**
 * `Statistics` stays encoded until its reader decodes it, and may be undefined.
 */
export class GVGReportUnit extends record("GVGReportUnit", {
  AttackID: bigint,
  DefendID: bigint,
  AttackEnergy: int,
  DefendEnergy: bigint,
  AttackReportGloop: mapOf("GVGReportGloop"),
  DefendReportGloop: mapOf("GVGReportGloop"),
  Result: int,
  CityID: int,
  Time: bigint,
  URL: string,
  Statistics: bytes,
}) {}

/** Final result of a war. */
export class GvGSettlement extends record("GvGSettlement", {
  GuildGVGRank: mapOf("GvGRankUnit"),
  PlayerGVGRank: mapOf("GvGRankUnit"),
  WarID: int,
}) {}

export class GVGSignUpData extends record("GVGSignUpData", {
  GuildId: number,
  GuildName: string,
  GuildIcon: number,
  GuildLevel: number,
  ServerId: number,
  GuildFp: number,
  LastGVGRank: number,
  SignupTime: number,
}) {}

/**
 * `SubsetData` is created with the record, so a subset without sign-ups has an empty map.
 */
export class GVGSubsetData extends record("GVGSubsetData", {
  SubsetData: mapOf("GVGSignUpData"),
  GVGActorID: number,
  WarID: number,
  GVGIndex: number,
}) {}
