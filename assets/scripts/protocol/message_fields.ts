import type { MessageInfo } from "./message_proto_info";

/** Fields that are numbers in every message, unless `OwnFields` says otherwise. */
// biome-ignore format: a compact lookup table
type NumberField =
  | "ADSType" | "ActId" | "ActPreviewId" | "ActorId" | "AddExp" | "AllLevel" | "Assist" | "AwakenArtifactId"
  | "BindPlayerUid" | "BlockId" | "BlopId" | "BossId" | "CardId" | "CfgId" | "ChannelType" | "City" | "ClientPkgId"
  | "ClientTs" | "Code" | "CoinTotal" | "Count" | "CropSeedId" | "CropUid" | "CurChapter" | "CurMineChapter"
  | "CurOpenServerId" | "CurProcessID" | "CurrExp" | "CurrProcess" | "CurrRanking" | "CurrScore" | "CurrType" | "Day"
  | "Deep" | "Dmg" | "DrawCount" | "DrawType" | "DungeonMountLevel" | "End" | "EnemyScore" | "Err_ProtoId"
  | "ExcahngeCount" | "ExchangeCount" | "ExchangeId" | "ExtraSeniorWingId" | "ExtraWingId" | "FashionId"
  | "FightDamage" | "FightEndTime" | "FightId" | "FightLevel" | "FightResult" | "FightType" | "Flag" | "FromGloopId"
  | "FromWindow" | "GameId" | "GloopId" | "GoodsId" | "GuardId" | "GuildId" | "HoleId" | "ID" | "IconId" | "Id"
  | "InviterAccountId" | "InviterPlayerId" | "IsUpgrade" | "Issue" | "ItemCount" | "ItemId" | "ItemType"
  | "JoinCondition" | "JoinType" | "Level" | "LineProgress" | "LineUpId" | "LogId" | "MailId" | "Mark" | "MasterUid"
  | "MasteryType" | "MaxMineCount" | "MountId" | "NewLevel" | "NewRemains" | "NextId" | "NextRefreshTime" | "NodeId"
  | "Occupant" | "OldGloopId" | "Open" | "OptType" | "OxPlayerUid" | "Pass" | "Ph" | "PlayCount" | "PlayerId"
  | "PlayerUid" | "PlotId" | "Position" | "Progress" | "ProgressFlag" | "Quality" | "QueueId" | "Rank" | "RankIndex"
  | "RankType" | "RealCount" | "Reason" | "RecordId" | "RelationShipType" | "ReportId" | "Result" | "RevengeRecordId"
  | "RewardId" | "RewardType" | "RuleId" | "Scene" | "Score" | "Seconds" | "SelectItemId" | "SelectType" | "SelfScore"
  | "SelfUid" | "SeniorWingId" | "ServerId" | "ServerTs" | "ShopId" | "Skip" | "SlaveMasterUid" | "SlaveUid" | "Stage"
  | "StartTime" | "State" | "SweepCount" | "TarPlayerId" | "TargetCropUid" | "TargetGloopId" | "TargetId"
  | "TargetPlayerId" | "TargetTimeZone" | "TargetUid" | "TargetWingId" | "TaskId" | "TechType" | "TieGaoMax"
  | "TimeLong" | "TodayCount" | "TreasureId" | "Type" | "UnitID" | "UserId" | "Version" | "WingId" | "X"
  | "argument_1" | "argument_2" | "argument_6" | "argument_7" | "blopId" | "boxId" | "cd" | "cdLeft" | "count"
  | "drawCnt" | "index" | "intData" | "itemDetailType" | "itemId" | "kingRank" | "level" | "ph" | "poolId" | "ret"
  | "total" | "type" | "typeId" | "version";

// biome-ignore format: a compact lookup table
type TextField =
  | "AccountName" | "AppId" | "Attrs" | "AuthorCode" | "BlopIds" | "CardCDK" | "ClientId" | "ClientVersion" | "Cmd"
  | "ConfigName" | "DownloadUrl" | "Fields" | "InviteFuncType" | "InviteShareId" | "LockHoles" | "Msg" | "Name"
  | "Notice" | "OpenId" | "PageIds" | "Params" | "PlatformName" | "ProId" | "ProductId" | "PropName" | "ProudctId"
  | "Sid" | "TaskIds" | "Token" | "UnitType" | "Url" | "drawMode" | "drawType" | "shard" | "strData";

/** Types from folders that can't be imported here. Each folder adds its own. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by those folders
export interface FieldTypes {}

type Snapshot = FieldTypes["Image"];
type Report = readonly FieldTypes["FightInfo"][];
type Lineup = FieldTypes["FieldLineupInfo"];

export type ItemCount = readonly [itemId: number, count: number];
/** Counts by item ID. */
export type ItemCounts = Record<number, number>;
/** Rounds of a fight that has several. */
export type FightRounds = readonly (readonly [round: number, result: number, report: Report])[];

/** Types of all other fields, unless `OwnFields` says otherwise. */
interface OtherFields {
  ADSInfo: Snapshot;
  ActInfo: Snapshot;
  /** By cell of the mine. */
  ActRewardData: Record<string, readonly ItemCount[]>;
  Awards: ItemCounts;
  BBQ: Snapshot;
  BoxData: readonly ItemCounts[];
  Buff: Snapshot;
  BuyRecord: Snapshot;
  ChapterManagerData: Snapshot;
  Convert: readonly (readonly [itemId: number, next: number, count: number])[];
  Crop: Snapshot;
  CropLogs: Snapshot;
  /** Main content of the message. */
  Data: Snapshot;
  Domains: Snapshot;
  EnemyList: readonly number[];
  EquipUnits: Snapshot;
  ExchangeAwards: ItemCounts;
  ExtReward: ItemCounts;
  ExtraData: readonly ItemCounts[];
  FarmData: Snapshot;
  FashionIds: readonly number[];
  FightInfo: Report;
  /** By player ID. */
  Friends: Record<string, Snapshot | Uint8Array>;
  GameMineData: Snapshot;
  GamePlayer: Snapshot;
  GloopIds: readonly number[];
  GoodsData: Snapshot;
  GridIds: readonly number[];
  GridRewards: ItemCounts;
  /** A list whose format is defined by the code that sends it. */
  Info: readonly unknown[];
  IsKilled: boolean;
  ItemData: readonly ItemCounts[];
  ItemIds: readonly number[];
  Items: ItemCounts;
  LastRewards: readonly ItemCount[];
  LineIds: readonly number[];
  LineRewards: ItemCounts;
  Logs: Snapshot;
  Master: Snapshot;
  MasterFarmData: Snapshot;
  Materials: readonly number[];
  MineChapterManagerData: Snapshot;
  MineItem: Snapshot;
  MineReward: ItemCount;
  /** By cell of the mine. */
  MineRewardData: Record<string, ItemCount>;
  PartnerUnits: Snapshot;
  PlayerInfo: Lineup;
  PropList: Record<string, string>;
  RankInfo: Snapshot;
  RankList: Snapshot;
  Record: Snapshot;
  Rewards: ItemCounts;
  SelectItemIds: readonly number[];
  Selects: readonly number[];
  Self: Snapshot;
  SelfBBQData: Snapshot;
  SelfFarmData: Snapshot;
  SeniorWingIds: readonly number[];
  ServerInfo: Snapshot;
  ServerList: Snapshot;
  SignAwards: ItemCounts;
  SkillUnits: Snapshot;
  Slaves: Snapshot;
  /** By side of the fight. */
  Statistisc: Record<number, readonly (readonly number[])[]>;
  TargetInfo: Lineup;
  UnlockStatus: Snapshot;
  Update: readonly (readonly [itemId: number, before: number, now: number])[];
  WingGroupIds: readonly number[];
  WingUnits: Snapshot;
  result: boolean;
}

/** Fields that have a different meaning in one message. */
interface OwnFields {
  /** In the format that the screen of the ad placement reads. */
  ADSGetReward: { Rewards: ItemCounts | Record<string, ItemCount> | readonly ItemCount[] };
  BaoKuDraw: { Data: readonly (readonly [rewardId: number, flash: number])[] };
  BirthdayPartyGetRank: { Data: readonly (Snapshot | Uint8Array)[] };
  Blop_Awaken_Summon: { Rewards: Record<string, ItemCount> };
  ChanmpionFightResult: { FightInfo: FightRounds };
  CujuOpenGrid: { Data: ItemCounts };
  CujuProgressAward: { Data: ItemCounts };
  DomainCheckUpdate: { Data: number };
  DomainPush: { Data: readonly number[] };
  Draw_Card: { Rewards: Record<string, ItemCount> };
  DungeonFinish: { Update: ItemCounts };
  DungeonSweep: { Update: ItemCounts };
  GVGEnter: { Data: number };
  GetFpInfo: { Data: number };
  Get_Hook_Reward: { Rewards: Snapshot };
  /** By the ID of the home region. */
  Get_Rank_List: { RankInfo: Record<string, readonly [count: number, unused: number, land: number]> };
  GetTreasureHuntRewards: { Rewards: Snapshot };
  GetTreasureHuntTotalRewards: { Rewards: Snapshot };
  GuildBossFightNotify: { Rewards: readonly ItemCount[] };
  LegendBlopDraw: { Rewards: readonly ItemCount[] };
  LinkageCardDraw: { Rewards: readonly ItemCount[] };
  MountJourneyFightResult: { FightInfo: FightRounds };
  Preview_Extra_Hook_Reward: { Rewards: Snapshot };
  ReportSubscribeMulti: { Id: readonly number[] };
  RoleDraw: { Rewards: readonly ItemCount[] };
  Synchronization_Guide: { Data: string };
  TaskTest: { typeId: string };
  Up_Task: { typeId: string };
  WestJourneyFightResult: { FightInfo: FightRounds };
  WingDraw: { Rewards: readonly ItemCount[] };
  WorldBossFightResult: { FightResult: readonly [result: number, report: Report, damage: number] };
}

type NamesOf<Fields> = Fields extends unknown ? keyof Fields : never;

/** Names of all fields. A new name has to be added to one of these lists first. */
export type FieldName = NumberField | TextField | keyof OtherFields | NamesOf<OwnFields[keyof OwnFields]>;

type FieldValue<Info extends MessageInfo, Name> = Info extends {
  className: infer Message extends keyof OwnFields;
}
  ? Name extends keyof OwnFields[Message]
    ? OwnFields[Message][Name]
    : SharedValue<Name>
  : SharedValue<Name>;

type SharedValue<Name> = Name extends keyof OtherFields
  ? OtherFields[Name]
  : Name extends NumberField
    ? number
    : Name extends TextField
      ? string
      : never;

type NamesIn<List> = List extends readonly string[] ? List[number] : never;
type RequestNames<Info> = Info extends { readonly param?: infer List } ? NamesIn<List> : never;
type ResponseNames<Info> = Info extends { readonly response?: infer List } ? NamesIn<List> : never;

/** Fields that a request may contain. Missing ones are sent as nil. */
export type RequestFields<Info extends MessageInfo> = {
  // The only `Code` that is sent to the server is a gift code.
  [Name in RequestNames<Info>]?: Name extends "Code" ? string : FieldValue<Info, Name>;
};

/** Fields of a response or push. A refused request often only has its `Code`. */
export type ResponseFields<Info extends MessageInfo> = {
  [Name in ResponseNames<Info> | "Code"]?: FieldValue<Info, Name>;
};

/**
 * Fields of a response or push as it is written. Snapshots of records are written as bytes, and are decoded
 * when they are read.
 */
export type ResponseInput<Info extends MessageInfo> = {
  [Name in ResponseNames<Info> | "Code"]?: Written<FieldValue<Info, Name>>;
};

type Written<Value> = Snapshot extends Value ? Value | Uint8Array : Value;
