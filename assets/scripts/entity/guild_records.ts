import { int, mapOf, nested, number, plainMap, record, string } from "./record";

export class GameGuild extends record("GameGuild", {
  GuildId: number,
  GuildName: string,
  GuildIcon: number,
  GuildLevel: number,
  ServerId: number,
  /** 1: applicants join immediately, 2: a leader decides. */
  JoinType: number,
  /** Difficulty of the main line that applicants must have reached: 1 any, 2 hard, 3 extreme. */
  JoinCondition: number,
  MemberCount: number,
  CreateTime: number,
  CreateRoleId: number,
  PresidentRoleId: number,
  GuildLog: mapOf("GameGuildLog"),
  /** By player ID. */
  Members: mapOf("GameGuildMember"),
  /** By player ID. */
  ApplyMembers: mapOf("GameGuildMember"),
  State: number,
  Exp: number,
  SignCountToday: number,
  FirstSignTimeToday: number,
  GuildExpeditionBossManager: nested("GuildExpeditionBossManager"),
  Notice: string,
  /** Time of the last change to the name or the notice, in seconds. */
  LastModifyTime: number,
  LastModifyIconTime: number,
  LastModifyJoinTypeTime: number,
  GVGSignUpTime: number,
  SignCountWeek: number,
  FirstSignTimeWeek: number,
  WeekTotalDamage: number,
  MemberDamageList: number,
  ServerOpenTime: number,
}) {}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    GameGuild: GameGuild;
  }
}

export class GameGuildCondRecommendIds extends record("GameGuildCondRecommendIds", {
  CondType: number,
  GuildIds: number,
}) {}

export class GameGuildLog extends record("GameGuildLog", {
  LogTime: int,
  Content: string,
}) {}

export class GameGuildMember extends record("GameGuildMember", {
  AccountId: number,
  PlayerUid: number,
  Name: string,
  GateActorId: number,
  /** Unix time in seconds. */
  JoinOrApplyTime: number,
  /** 1 president, 2 vice president, 3 member. */
  Position: number,
  /** 2: online. */
  OnlineState: number,
  GloopId: number,
  Fp: number,
  ImageUrl: string,
  /** Unix time in seconds. */
  OfflineTime: number,
  GloopImage: string,
  UsingAvatar: number,
  WingGroupId: number,
  /** Unix time in milliseconds. */
  MemGVGSignupTime: number,
  UsingFashion: number,
  UsingMount: number,
  MaxFp: number,
  SeniorWingId: int,
}) {}

export class GameGuildRecommend extends record("GameGuildRecommend", {
  MemberCountLTMaxCountIds: number,
  MemberCountEQMaxCountIds: number,
  /** By join condition. */
  ConditionMapIds: mapOf("GameGuildCondRecommendIds"),
  /** By server. */
  serverMapIds: mapOf("GameGuildServerRecommendIds"),
}) {}

export class GameGuildRecommendObj extends record("GameGuildRecommendObj", {
  GuildId: number,
  Name: string,
  GuildIcon: number,
  GuildLevel: number,
  JoinCondition: number,
  MemberCount: number,
}) {}

export class GameGuildServerRecommendIds extends record("GameGuildServerRecommendIds", {
  ServerId: number,
  GuildIds: number,
}) {}

export class GameGuildTechManager extends record("GameGuildTechManager", {
  /** Stage by science node ID. */
  NodeStageMap: plainMap,
}) {}

export class PlayerGuildManager extends record("PlayerGuildManager", {
  /** 0: none. */
  GuildId: number,
  ApplyGuildIds: plainMap,
  /** Unix time in seconds. */
  NextJoinTime: number,
  /** Unix time in milliseconds. */
  SignTime: number,
  ExpeditionBossRecords: plainMap,
  BossTicketRefreshTime: number,
  ExpeditionBossFirstKillRecords: plainMap,
  JoinGuildTime: number,
  Fp: number,
}) {}
