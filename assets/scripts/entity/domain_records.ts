import {
  bigint,
  byte,
  bytes,
  int,
  long,
  mapOf,
  nested,
  number,
  plainMap,
  record,
  string,
  uint,
} from "./record";

export class BBQRewardInfo extends record("BBQRewardInfo", {
  Type: number,
  CreateTime: number,
  OccupyTime: number,
  GetTime: number,
}) {}

export class GameDomain extends record("GameDomain", {
  ServerId: number,
  Ph: number,
  GuildId: number,
  GloopIds: plainMap,
  Self: nested("GameDomainMember"),
  Master: nested("GameDomainMember"),
  Slaves: mapOf("GameDomainMember"),
  DomainLog: mapOf("GameDomainLog"),
  PhLastUpdateTime: long,
  Reports: mapOf("GameDomainReport"),
  BBQ: mapOf("GameDomainBBQ"),
  LastUpdateTimeNeighbors: long,
  LastUpdateTimeGuildList: long,
  Neighbors: mapOf("GameDomainMember"),
  GuildMembers: mapOf("GameDomainMember"),
  FarmManager: nested("GameDomainFarm"),
  /** By part: 1 barbecue, 2 liege, 3 farm, 4 crops. 0: locked. */
  UnlockStatus: plainMap,
}) {}

export class GameDomainBBQ extends record("GameDomainBBQ", {
  /** 1 small, 2 medium, 3 large. */
  Type: number,
  State: number,
  PlayerUid: number,
  Name: string,
  Fp: number,
  ImageUrl: string,
  /** Defending line-up, by position. */
  GloopIds: plainMap,
  CreateTime: number,
  OccupyTime: number,
  /** End of the barbecue, in milliseconds. For an empty grill: time at which there will be new meat. */
  ClaimTime: number,
  RewardRecord: mapOf("BBQRewardInfo"),
  GloopImage: string,
  UsingAvatar: number,
  WingGroupIds: plainMap,
  FashionIds: plainMap,
  SeniorWingIds: plainMap,
}) {}

export class GameDomainBriefInfo extends record("GameDomainBriefInfo", {
  AccountId: number,
  PlayerUid: number,
}) {}

export class GameDomainLog extends record("GameDomainLog", {
  LogTime: long,
  Content: string,
}) {}

export class GameDomainManager extends record("GameDomainManager", {
  MasterPlayerUid: long,
  SlaveCount: byte,
  NeighborCount: byte,
  DayCropWateringCount: int,
  /** By part: 1 barbecue, 2 liege, 3 farm, 4 crops. 0: locked. */
  UnlockStatus: plainMap,
}) {}

/** A player, as shown in the Camp. */
export class GameDomainMember extends record("GameDomainMember", {
  AccountId: number,
  PlayerUid: number,
  Name: string,
  Progress: uint,
  Fp: number,
  ImageUrl: string,
  MasterImageUrl: string,
  /** Coins that are ready to be collected. */
  Tribute: bigint,
  BBQ: nested("GameDomainBBQ"),
  /** Player ID of the liege; 0: none. */
  MasterPlayerUid: number,
  GloopImage: string,
  UsingAvatar: number,
  MasterGloopImage: string,
  MasterUsingAvatar: number,
  /** Time at which the player opened the camp, in seconds. A new camp can't be attacked for a while. */
  CreateTime: long,
  /** `CropId` of the animal on the farm's special plot; 0: none. */
  FarmCropId: number,
}) {}

export class GameDomainReport extends record("GameDomainReport", {
  ID: number,
  Type: number,
  ReportTime: number,
  Content: string,
  AccountId: number,
  PlayerUid: number,
  Name: string,
  Fp: number,
  ImageUrl: string,
  ExpireTime: number,
  Read: number,
  GloopIds: plainMap,
  GloopImage: string,
  UsingAvatar: number,
  DstDomainInfo: nested("GameDomainBriefInfo"),
}) {}

/** Each field is a snapshot, to be read into its own record. */
export class QueryDomainResp extends record("QueryDomainResp", {
  Self: bytes,
  Master: bytes,
  Slaves: bytes,
  FarmData: bytes,
  SelfFarmData: bytes,
  SelfBBQData: bytes,
  UnlockStatus: bytes,
}) {}
