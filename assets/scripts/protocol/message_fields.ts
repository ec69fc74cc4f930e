import type { MessageInfo } from "./message_proto_info";

/** Fields that hold a number in every message that has them. */
// biome-ignore format: a list to look things up in, not to read
type NumberField =
  | "ADSType" | "ActId" | "ActPreviewId" | "AddExp" | "AllLevel" | "Assist" | "AwakenArtifactId" | "BindPlayerUid"
  | "BlockId" | "BlopId" | "BossId" | "CardId" | "CfgId" | "ChannelType" | "City" | "ClientPkgId" | "ClientTs" | "Code"
  | "CoinTotal" | "Count" | "CropSeedId" | "CropUid" | "CurChapter" | "CurMineChapter" | "CurOpenServerId"
  | "CurProcessID" | "CurrExp" | "CurrProcess" | "CurrRanking" | "CurrScore" | "Day" | "Deep" | "DrawCount" | "DrawType"
  | "DungeonMountLevel" | "End" | "EnemyScore" | "Err_ProtoId" | "ExcahngeCount" | "ExchangeCount" | "ExchangeId"
  | "ExtraSeniorWingId" | "ExtraWingId" | "FashionId" | "FightDamage" | "FightEndTime" | "FightLevel" | "FightType"
  | "FromGloopId" | "FromWindow" | "GloopId" | "GoodsId" | "GuardId" | "GuildId" | "HoleId" | "ID" | "IconId"
  | "InviterAccountId" | "InviterPlayerId" | "IsUpgrade" | "Issue" | "ItemCount" | "ItemId" | "ItemType"
  | "JoinCondition" | "JoinType" | "Level" | "LineProgress" | "LineUpId" | "LogId" | "Mark" | "MasterUid" | "MasteryType"
  | "MaxMineCount" | "MountId" | "NewLevel" | "NextId" | "NextRefreshTime" | "NodeId" | "Occupant" | "OldGloopId"
  | "OptType" | "Ph" | "PlayCount" | "PlayerId" | "PlayerUid" | "PlotId" | "Position" | "QueueId" | "Rank" | "RankIndex"
  | "RankType" | "RealCount" | "Reason" | "RelationShipType" | "RewardId" | "RewardType" | "RuleId" | "Scene" | "Score"
  | "Seconds" | "SelectItemId" | "SelectType" | "SelfScore" | "SelfUid" | "SeniorWingId" | "ServerId" | "ServerTs"
  | "ShopId" | "SlaveMasterUid" | "SlaveUid" | "Stage" | "StartTime" | "SweepCount" | "TarPlayerId" | "TargetCropUid"
  | "TargetGloopId" | "TargetId" | "TargetPlayerId" | "TargetTimeZone" | "TargetUid" | "TargetWingId" | "TaskId"
  | "TechType" | "TieGaoMax" | "TimeLong" | "TodayCount" | "TreasureId" | "Type" | "UnitID" | "WingId" | "X" | "blopId"
  | "boxId" | "cd" | "cdLeft" | "drawCnt" | "index" | "intData" | "itemDetailType" | "itemId" | "kingRank" | "level"
  | "ph" | "poolId" | "total" | "type";

// biome-ignore format: as above
type TextField =
  | "AccountName" | "AuthorCode" | "BlopIds" | "CardCDK" | "ConfigName" | "DownloadUrl" | "Fields" | "InviteFuncType"
  | "InviteShareId" | "Msg" | "Name" | "Notice" | "OpenId" | "PageIds" | "PlatformName" | "PropName" | "TaskIds" | "Token"
  | "Url" | "shard" | "strData";

/** The rest are records, lists and maps, or differ from message to message: who reads them knows their shape. */
// biome-ignore lint/suspicious/noExplicitAny: see above
type FieldValue<Name> = Name extends NumberField ? number : Name extends TextField ? string : any;

type NamesIn<List> = List extends readonly string[] ? List[number] : never;
type RequestNames<Info> = Info extends { readonly param?: infer List } ? NamesIn<List> : never;
type AnswerNames<Info> = Info extends { readonly response?: infer List } ? NamesIn<List> : never;

/** What a request of the message may carry. What is left out travels as nothing. */
export type RequestFields<Info extends MessageInfo> = {
  // The one `Code` that travels to the server is a gift code.
  [Name in RequestNames<Info>]?: Name extends "Code" ? string : FieldValue<Name>;
};

/** What an answer or push of the message brings. A refused request often brings no more than its `Code`. */
export type AnswerFields<Info extends MessageInfo> = {
  [Name in AnswerNames<Info> | "Code"]?: FieldValue<Name>;
};
