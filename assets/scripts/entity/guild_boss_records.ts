/*
 * Keeps a guild's boss fights as a manager with a record per boss, and below that one per
 * challenger. The two ranking records at the end are flat and link to the others only by ID.
 */
import { bigint, int, mapOf, number, record, string } from "./record";

export class GuildBoosMailArgs extends record("GuildBoosMailArgs", {
  bossId: number,
  GuildId: number,
}) {}

/**
 * The `bigint` fields are ordinary numbers here, not JavaScript BigInts, so IDs and damage above
 * 2^53 - 1 can lose precision.
 */
export class GuildBossChallengeRecord extends record("GuildBossChallengeRecord", {
  PlayerUid: bigint,
  PlayerName: string,
  PlayerImageUrl: string,
  PlayerFp: number,
  ChallengeCount: int,
  ChallengeTime: bigint,
  ChallengeDamage: bigint,
  GloopImage: string,
  UsingAvatar: number,
  LastGotRankRewardGuildId: number,
}) {}

export class GuildBossRecord extends record("GuildBossRecord", {
  BossId: int,
  TotalDamage: bigint,
  KillerId: bigint,
  /** One per member who has challenged the boss. */
  ChallengeRecords: mapOf("GuildBossChallengeRecord"),
  State: number,
}) {}

/**
 * Every `GameGuild` creates one as a member, so it exists before any boss data arrives.
 * `CurBossId` and `CurBossKillerId` then read 0.
 */
export class GuildExpeditionBossManager extends record("GuildExpeditionBossManager", {
  CurBossId: int,
  LastRefreshTime: bigint,
  CurBossTotalDamage: bigint,
  CurBossKillerId: bigint,
  BossRecords: mapOf("GuildBossRecord"),
}) {}

/**
 * Its slots differ from those of `WorldBossGuildRankInfo`: `GuildName` is slot 1 here and slot 2
 * there.
 */
export class GuildFpRankInfo extends record("GuildFpRankInfo", {
  GuildId: number,
  GuildName: string,
  GuildIcon: number,
  GuildLevel: number,
  GuildFp: number,
  PresidentRoleId: number,
  PresidentName: string,
  PresidentBlopId: number,
  PresidentUsingTitle: number,
  UpdateTime: number,
  ServerId: number,
  PresidentFashionId: number,
  PresidentWingId: number,
  PresidentMountId: number,
  PresidentSeniorWingId: number,
}) {}

/** A guild in the world boss ranking. The server sends it as a list of these values, in this order. */
export class WorldBossGuildRankInfo extends record("WorldBossGuildRankInfo", {
  GuildId: number,
  GuildLevel: number,
  GuildName: string,
  GuildIcon: number,
  BossTotalDamage: bigint,
  BlopId: number,
  WingGroupId: number,
  UsingFashion: number,
  SeniorWingId: number,
}) {}
