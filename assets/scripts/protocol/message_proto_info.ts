import type { FieldName } from "./message_fields";

/** A message between client and game server. The field names are in the order in which they are sent. */
export interface MessageInfo<Field extends string = string> {
  /** Message ID, positive in requests. The server negates it. */
  readonly protoId: number;
  /** Name of the message, also of the event that publishes responses and pushes. */
  readonly className: string;
  /** Fields of the request. Undefined if the request is empty. */
  readonly param?: readonly Field[];
  /** Fields of the response or push. Undefined if the server never responds. */
  readonly response?: readonly Field[];
  /** Maximum size in bytes of a request that may exceed `DEFAULT_MAX_BYTES`. */
  readonly maxBytes?: number;
}

/**
 * Default limit for requests in bytes. Players never come near it, and longer requests are refused without
 * being read.
 */
export const DEFAULT_MAX_BYTES = 4000;

/** Maximum size in bytes of any message from a client: the report of a fight with all its hits. */
export const MAX_MESSAGE_BYTES = 1 << 20;

/**
 * All messages by name. The server knows these names, including their misspellings. A line without a remark
 * is a request with a response. "push" is sent without a request, "one-way" gets no response, and "not used"
 * keeps its ID reserved.
 */
// biome-ignore format: one line for each message
export const MessageProtoInfo = {
  Login: { protoId: 1, className: "Login", param: ["UserId", "AccountName", "GameId", "ClientId", "ClientVersion", "AuthorCode", "InviterPlayerId", "InviterAccountId", "InviteShareId", "InviteFuncType", "OpenId"], response: ["Code", "Msg", "ServerTs", "GamePlayer", "Seconds", "TargetTimeZone", "OxPlayerUid"] },
  Enter: { protoId: 2, className: "Enter", param: ["UserId", "GameId", "ClientId"], response: ["Code", "Msg", "Items"] }, // not used
  PropUpgrade: { protoId: 3, className: "PropUpgrade", param: ["UserId", "PropName", "Count", "CoinTotal"], response: ["Code", "Msg"] },
  Reconnect: { protoId: 4, className: "Reconnect", param: ["UserId", "PlayerId", "ClientVersion", "Token"], response: ["Code", "Msg", "GamePlayer"] },
  HeartBeat: { protoId: 5, className: "HeartBeat", param: ["ClientTs", "ClientPkgId"], response: ["ServerTs"] },
  TickOut: { protoId: 6, className: "TickOut", response: ["Reason"] }, // push
  ReloadConfig: { protoId: 7, className: "ReloadConfig", response: ["ConfigName"] }, // push
  ServerMaintain: { protoId: 8, className: "ServerMaintain", response: ["Reason"] }, // push
  AfterLogin: { protoId: 9, className: "AfterLogin" }, // one-way
  SynData: { protoId: 1000, className: "SynData", response: ["Buff"] }, // push
  ErrorMsg: { protoId: 1001, className: "ErrorMsg", response: ["Code", "Err_ProtoId"] }, // push
  ShopInfo: { protoId: 1002, className: "ShopInfo", response: ["BuyRecord"] }, // push
  ShopRechargeNotify: { protoId: 1003, className: "ShopRechargeNotify", response: ["ProductId", "Items"] }, // push
  ExchangeItem: { protoId: 1004, className: "ExchangeItem", param: ["ExchangeId", "ExchangeCount"], response: ["Code", "Msg", "ExchangeId", "Items"] },
  SetStringProp: { protoId: 1005, className: "SetStringProp", param: ["PropList"], response: ["Code", "Msg"] },
  DisplayCardInfo: { protoId: 1006, className: "DisplayCardInfo", param: ["TargetUid", "Scene"], response: ["Code", "Msg", "Data"] },
  GetFpInfo: { protoId: 1007, className: "GetFpInfo", param: ["TargetUid", "Scene"], response: ["Code", "Msg", "Data"] },
  MultiServerList: { protoId: 1011, className: "MultiServerList", param: ["UserId"], response: ["Code", "Msg", "CurOpenServerId", "ServerList"] },
  MultiServerSwitch: { protoId: 1012, className: "MultiServerSwitch", param: ["UserId", "ServerId"], response: ["Code", "Msg"] },
  GetRegionInfo: { protoId: 1013, className: "GetRegionInfo", response: ["Code", "ServerInfo"] }, // not used
  ADSCheck: { protoId: 1100, className: "ADSCheck", param: ["ADSType"], response: ["ADSType", "result"] },
  ADSGetReward: { protoId: 1101, className: "ADSGetReward", param: ["ADSType", "argument_1"], response: ["Rewards", "ADSInfo", "argument_1"] },
  SyncClientCoin: { protoId: 1500, className: "SyncClientCoin", param: ["CurProcessID", "CoinTotal"], response: ["Code", "Msg"] }, // not used
  MineOpen: { protoId: 5000, className: "MineOpen", response: ["GameMineData", "cdLeft", "cd", "TieGaoMax"] },
  MineDig: { protoId: 5001, className: "MineDig", param: ["Deep", "X", "ItemType"], response: ["GameMineData", "cdLeft", "cd", "MineRewardData", "ActRewardData"] },
  MineGetItem: { protoId: 5002, className: "MineGetItem", param: ["Deep", "X"], response: ["MineItem", "MineReward"] },
  MineCheckTieGao: { protoId: 5003, className: "MineCheckTieGao", response: ["cdLeft", "cd", "TieGaoMax"] },
  GVGSignUp: { protoId: 5020, className: "GVGSignUp", response: ["Code", "Msg"] },
  GVGEnter: { protoId: 5021, className: "GVGEnter", response: ["Data", "Url", "Code", "Msg"] },
  GVGSubScribe: { protoId: 5022, className: "GVGSubScribe" }, // one-way
  GloopUpgrade: { protoId: 5050, className: "GloopUpgrade", param: ["GloopId", "Count"], response: ["Code", "Msg"] },
  GloopGotoBattle: { protoId: 5051, className: "GloopGotoBattle", param: ["GloopId"], response: ["Code", "Msg"] },
  GloopActivate: { protoId: 5052, className: "GloopActivate", param: ["GloopId"], response: ["Code", "Msg"] },
  GloopPromote: { protoId: 5053, className: "GloopPromote", param: ["GloopId"], response: ["Code", "Msg"] },
  SectionSyncProgress: { protoId: 5100, className: "SectionSyncProgress", param: ["Progress", "ProgressFlag"] }, // one-way
  TaskGetReward: { protoId: 5150, className: "TaskGetReward", param: ["TaskId"], response: ["Rewards", "Code", "Msg"] },
  TaskTest: { protoId: 5151, className: "TaskTest", param: ["typeId", "count", "argument_1", "argument_2", "argument_6", "argument_7"], response: ["Code", "Msg"] },
  TasksGetReward: { protoId: 5152, className: "TasksGetReward", param: ["TaskIds"], response: ["Rewards", "Code", "Msg"] },
  Up_Task: { protoId: 5153, className: "Up_Task", param: ["typeId"], response: ["Code", "Msg"] },
  Reftresh_Linkage_Card_Task: { protoId: 5155, className: "Reftresh_Linkage_Card_Task", response: ["Code", "Msg", "BindPlayerUid"] },
  OpenItemBox: { protoId: 5160, className: "OpenItemBox", param: ["boxId", "count", "itemId"], response: ["Code", "Msg"] },
  Draw_Card: { protoId: 5170, className: "Draw_Card", param: ["drawType", "drawMode"], response: ["Rewards", "Code", "Msg"] },
  Draw_Refresh: { protoId: 5171, className: "Draw_Refresh", response: ["Code", "Msg"] },
  Get_Hook_Reward: { protoId: 5175, className: "Get_Hook_Reward", response: ["Rewards", "Code", "Msg", "Count"] },
  Preview_Extra_Hook_Reward: { protoId: 5176, className: "Preview_Extra_Hook_Reward", response: ["Rewards", "Code", "Msg"] },
  Get_Mail_Rewards: { protoId: 5180, className: "Get_Mail_Rewards", param: ["MailId"], response: ["Rewards", "MailId", "Code", "Msg"] },
  See_Mail: { protoId: 5181, className: "See_Mail", param: ["MailId"], response: ["Code", "Msg"] },
  Del_Mail: { protoId: 5182, className: "Del_Mail", param: ["MailId"], response: ["Code", "Msg"] },
  Synchronization_Guide: { protoId: 5185, className: "Synchronization_Guide", param: ["ID", "Data"], response: ["Code", "Msg"], maxBytes: 40_000 },
  Get_Seven_Task_Reward: { protoId: 5187, className: "Get_Seven_Task_Reward", param: ["ID", "itemId"], response: ["Rewards", "Code", "Msg"] },
  Quen_Ching: { protoId: 5193, className: "Quen_Ching", param: ["ID", "FromWindow"], response: ["Code", "Msg"] },
  Lock_Contract: { protoId: 5194, className: "Lock_Contract", param: ["ID", "PageIds"], response: ["Code", "Msg"] },
  Get_Rank_List: { protoId: 5197, className: "Get_Rank_List", param: ["ID"], response: ["RankInfo", "MaxMineCount", "TodayCount", "Code", "Msg"] },
  Get_Rank_Mine_Reward: { protoId: 5198, className: "Get_Rank_Mine_Reward", param: ["ID"], response: ["Rewards", "Code", "Msg"] },
  Up_Load_City: { protoId: 5199, className: "Up_Load_City", param: ["City"], response: ["Code", "Msg"] },
  EquipWear: { protoId: 5200, className: "EquipWear", param: ["ItemId", "Position"], response: ["Code", "Msg"] },
  EquipUpgrade: { protoId: 5201, className: "EquipUpgrade", param: ["ItemId", "itemDetailType"], response: ["Code", "Msg", "Update", "Convert"] },
  ArtifactWear: { protoId: 5210, className: "ArtifactWear", param: ["ItemId", "GloopId", "AwakenArtifactId"], response: ["Code", "Msg"] },
  ArtifactUnWear: { protoId: 5211, className: "ArtifactUnWear", param: ["ItemId", "GloopId", "AwakenArtifactId"], response: ["Code", "Msg"] },
  ArtifactReplace: { protoId: 5212, className: "ArtifactReplace", param: ["ItemId", "GloopId", "FromGloopId", "AwakenArtifactId"], response: ["Code", "Msg"] },
  ArtifactUpgrade: { protoId: 5213, className: "ArtifactUpgrade", param: ["ItemId", "GloopId"], response: ["Code", "Msg"] },
  ArtifactReset: { protoId: 5214, className: "ArtifactReset", param: ["ItemId", "GloopId"], response: ["Code", "Msg"] },
  ArtifactDraw: { protoId: 5217, className: "ArtifactDraw", param: ["DrawType", "DrawCount"], response: ["Code", "Msg", "Rewards", "LastRewards"] },
  ArtifactExtraReward: { protoId: 5218, className: "ArtifactExtraReward", response: ["Code", "Msg", "Rewards"] },
  ArtifactCharge: { protoId: 5220, className: "ArtifactCharge", param: ["ItemId", "GloopId", "AwakenArtifactId", "Materials"], response: ["Code", "Msg", "AwakenArtifactId"], maxBytes: 100_000 },
  ArtifactAwaken: { protoId: 5221, className: "ArtifactAwaken", param: ["AwakenArtifactId"], response: ["Code", "Msg"] },
  SkillWear: { protoId: 5250, className: "SkillWear", param: ["ItemId", "Position"], response: ["Code", "Msg"] },
  SkillUpgrade: { protoId: 5251, className: "SkillUpgrade", param: ["ItemId"], response: ["Code", "Msg", "Update", "Convert"] },
  SkillWearMulti: { protoId: 5252, className: "SkillWearMulti", param: ["ItemIds"], response: ["Code", "Msg", "Update", "Convert"] },
  PartnerWear: { protoId: 5300, className: "PartnerWear", param: ["ItemId", "Position"], response: ["Code", "Msg"] },
  PartnerUpgrade: { protoId: 5301, className: "PartnerUpgrade", param: ["ItemId"], response: ["Code", "Msg", "Update", "Convert"] },
  PartnerWearMulti: { protoId: 5302, className: "PartnerWearMulti", param: ["ItemIds"], response: ["Code", "Msg", "Update", "Convert"] },
  DungeonEnter: { protoId: 5350, className: "DungeonEnter", param: ["Id"], response: ["Code", "Msg"] },
  DungeonFinish: { protoId: 5351, className: "DungeonFinish", param: ["Id", "Level"], response: ["Code", "Msg", "Update"] },
  DungeonCheck: { protoId: 5352, className: "DungeonCheck", response: ["End", "CurrProcess"] }, // push
  DungeonSweep: { protoId: 5353, className: "DungeonSweep", param: ["Id", "Level", "SweepCount"], response: ["Code", "Msg", "Update"] },
  ResearchCenterOpen: { protoId: 5400, className: "ResearchCenterOpen", response: ["Code", "Msg"] },
  ResearchNodeEnhance: { protoId: 5401, className: "ResearchNodeEnhance", param: ["NodeId", "Stage"], response: ["Code", "Msg"] },
  ResearchCompleteNow: { protoId: 5402, className: "ResearchCompleteNow", param: ["NodeId"], response: ["Code", "Msg"] },
  LoginRewardRecordQuery: { protoId: 5450, className: "LoginRewardRecordQuery", response: ["Code", "Record"] },
  LoginRewardRecordPush: { protoId: 5451, className: "LoginRewardRecordPush", response: ["Record"] }, // push
  LoginRewardGet: { protoId: 5452, className: "LoginRewardGet", response: ["Code"] },
  LoginSignRewardGet: { protoId: 5453, className: "LoginSignRewardGet", response: ["Code", "Rewards"] },
  RemainsFindNew: { protoId: 5500, className: "RemainsFindNew", response: ["Code", "Msg", "NewRemains"] },
  ReaminsWear: { protoId: 5501, className: "ReaminsWear", param: ["ItemId"], response: ["Code", "Msg"] },
  RemainsUpgrade: { protoId: 5502, className: "RemainsUpgrade", param: ["ItemId", "Count"], response: ["Code", "Msg"] },
  MasteryEnhance: { protoId: 5550, className: "MasteryEnhance", param: ["NodeId", "Stage"], response: ["Code", "Msg"] },
  MasteryReset: { protoId: 5551, className: "MasteryReset", param: ["MasteryType"], response: ["Code", "Msg"] },
  CollectionQuery: { protoId: 5600, className: "CollectionQuery", response: ["Code", "EquipUnits", "SkillUnits", "PartnerUnits", "WingUnits"] }, // not used
  CollectionPush: { protoId: 5601, className: "CollectionPush", response: ["EquipUnits", "SkillUnits", "PartnerUnits", "WingUnits"] }, // push
  CollectionEnhance: { protoId: 5602, className: "CollectionEnhance", param: ["UnitType", "UnitID"], response: ["Code", "Msg"] },
  GloopCollectionEnhance: { protoId: 5603, className: "GloopCollectionEnhance", param: ["UnitID"], response: ["Code", "Msg"] },
  Get_Battle_pass_Rewards: { protoId: 5650, className: "Get_Battle_pass_Rewards", param: ["ID", "Type", "ItemId"], response: ["Rewards", "Code", "Msg"] },
  Get_Battle_pass_Extra_Rewards: { protoId: 5651, className: "Get_Battle_pass_Extra_Rewards", response: ["Rewards", "Code", "Msg"] },
  Refresh_Battle_Pass: { protoId: 5652, className: "Refresh_Battle_Pass", response: ["Code", "Msg"] },
  RoleDraw: { protoId: 5660, className: "RoleDraw", param: ["DrawCount"], response: ["Code", "Msg", "Rewards", "LastRewards"] },
  LegendBlopDraw: { protoId: 5661, className: "LegendBlopDraw", param: ["DrawCount"], response: ["Code", "Msg", "Rewards", "LastRewards"] },
  LegendBlopDrawChoose: { protoId: 5662, className: "LegendBlopDrawChoose", param: ["ItemId"], response: ["Code", "Msg"] },
  ShareActTaskUpdate: { protoId: 5680, className: "ShareActTaskUpdate" }, // not used
  CujuSecReward: { protoId: 5690, className: "CujuSecReward", param: ["index"], response: ["Code", "Msg"] },
  CujuProgressAward: { protoId: 5691, className: "CujuProgressAward", response: ["Data", "Code", "Msg"] },
  CujuOpenGrid: { protoId: 5692, className: "CujuOpenGrid", param: ["index"], response: ["Data", "RewardType", "Code", "Msg"] },
  CujuInNextLevel: { protoId: 5693, className: "CujuInNextLevel", response: ["Code", "Msg"] },
  CujuMainInfo: { protoId: 5694, className: "CujuMainInfo", response: ["Data", "Code", "Msg"] },
  GuildCreate: { protoId: 5700, className: "GuildCreate", param: ["Name", "IconId", "JoinType", "JoinCondition"], response: ["Code", "Msg"] },
  GuildDisband: { protoId: 5701, className: "GuildDisband", response: ["Code", "Msg"] },
  GuildJoin: { protoId: 5702, className: "GuildJoin", param: ["GuildId"], response: ["Code", "Msg"] },
  GuildLeave: { protoId: 5703, className: "GuildLeave", response: ["Code", "Msg"] },
  GuildList: { protoId: 5704, className: "GuildList", response: ["Data", "Code", "Msg"] },
  GuildSearch: { protoId: 5705, className: "GuildSearch", param: ["GuildId"], response: ["Data", "Code", "Msg"] },
  GuildSetting: { protoId: 5706, className: "GuildSetting", param: ["Name", "IconId", "JoinType", "JoinCondition", "Notice", "Fields"], response: ["Code", "Msg"] },
  GuildMemberMgr: { protoId: 5707, className: "GuildMemberMgr", param: ["PlayerUid", "OptType", "Params"], response: ["Code", "Msg"] },
  GuildSign: { protoId: 5708, className: "GuildSign", response: ["SignAwards", "Code", "Msg"] },
  GuildMainInfo: { protoId: 5709, className: "GuildMainInfo", response: ["Data", "Code", "Msg"] },
  GuildSynData: { protoId: 5710, className: "GuildSynData", response: ["Buff"] }, // push
  GuildTechEnchance: { protoId: 5711, className: "GuildTechEnchance", param: ["NodeId", "Stage"], response: ["Code", "Msg"] },
  GuildTechReset: { protoId: 5712, className: "GuildTechReset", param: ["TechType"], response: ["Code", "Msg"] },
  GuildBossRecordInfo: { protoId: 5713, className: "GuildBossRecordInfo", param: ["BossId"], response: ["Code", "Msg", "Data"] },
  GuildBossFightNotify: { protoId: 5714, className: "GuildBossFightNotify", response: ["Code", "Msg", "BossId", "IsKilled", "Rewards"] }, // push
  AlterGuideIcon: { protoId: 5715, className: "AlterGuideIcon", param: ["IconId"], response: ["Code", "Msg"] },
  AlterGuideJoinType: { protoId: 5716, className: "AlterGuideJoinType", param: ["JoinType", "JoinCondition"], response: ["Code", "Msg"] },
  ImpeachPresident: { protoId: 5717, className: "ImpeachPresident", response: ["Code", "Msg"] },
  GuildMainInfoOther: { protoId: 5718, className: "GuildMainInfoOther", param: ["GuildId"], response: ["Data", "Code", "Msg"] },
  Get_Champion_rank: { protoId: 5720, className: "Get_Champion_rank", response: ["RankInfo", "Count", "Code", "Msg"] },
  Update_Champion_rank: { protoId: 5721, className: "Update_Champion_rank", param: ["Count"], response: ["Code", "Msg"] },
  Set_Display_Blop_Id: { protoId: 5723, className: "Set_Display_Blop_Id", param: ["BlopId"], response: ["Code", "Msg"] },
  Set_Battle_Blop_Id: { protoId: 5724, className: "Set_Battle_Blop_Id", param: ["BlopIds"], response: ["Code", "Msg"] },
  Get_Champion_Rewards: { protoId: 5725, className: "Get_Champion_Rewards", param: ["RewardType"], response: ["Rewards", "RewardType", "Code", "Msg"] },
  CheckChampionFightResult: { protoId: 5726, className: "CheckChampionFightResult", param: ["Info"], response: ["FightId", "Pass", "NextId", "CurrScore"], maxBytes: MAX_MESSAGE_BYTES },
  EnterChampionMatch: { protoId: 5727, className: "EnterChampionMatch", param: ["GloopIds"], response: ["Result", "GloopIds", "Score"] },
  Get_Mine_Champion_rank: { protoId: 5730, className: "Get_Mine_Champion_rank", response: ["RankInfo", "Count", "Code", "Msg"] },
  Update_Mine_Champion_rank: { protoId: 5731, className: "Update_Mine_Champion_rank", param: ["Count"], response: ["Code", "Msg"] },
  Get_Mine_Champion_Rewards: { protoId: 5732, className: "Get_Mine_Champion_Rewards", param: ["RewardType"], response: ["Rewards", "RewardType", "Code", "Msg"] },
  Set_Mine_Display_Blop_Id: { protoId: 5733, className: "Set_Mine_Display_Blop_Id", param: ["BlopId"], response: ["Code", "Msg"] },
  ProgressChampionGetRankList: { protoId: 5750, className: "ProgressChampionGetRankList", response: ["Code", "Msg", "RankInfo"] },
  ProgressChampionGetRewards: { protoId: 5751, className: "ProgressChampionGetRewards", response: ["Code", "Msg", "Rewards"] },
  ProgressChampionSetBlopId: { protoId: 5752, className: "ProgressChampionSetBlopId", param: ["BlopId"], response: ["Code", "Msg"] },
  CDK: { protoId: 5780, className: "CDK", param: ["Code"], response: ["Rewards", "Code", "Msg"] },
  AccFightResult: { protoId: 5800, className: "AccFightResult", response: ["FightResult", "PlayerInfo", "TargetInfo", "DownloadUrl", "FightInfo"] }, // push
  LampFightResult: { protoId: 5801, className: "LampFightResult", response: ["FightResult", "FightInfo", "FightDamage", "FightLevel"] },
  ChanmpionFightResult: { protoId: 5802, className: "ChanmpionFightResult", response: ["FightResult", "FightInfo", "FightDamage", "FightLevel"] },
  WestJourneyFightResult: { protoId: 5803, className: "WestJourneyFightResult", response: ["FightResult", "FightInfo", "FightEndTime"] },
  WorldBossFightResult: { protoId: 5804, className: "WorldBossFightResult", response: ["FightResult", "RankInfo", "Rank"] },
  MountJourneyFightResult: { protoId: 5805, className: "MountJourneyFightResult", param: ["DungeonMountLevel"], response: ["FightResult", "FightInfo", "FightEndTime"] },
  FirstRechargePatFace: { protoId: 5820, className: "FirstRechargePatFace", response: ["Code", "Msg"] },
  GloopDrawMainInfo: { protoId: 5830, className: "GloopDrawMainInfo", response: ["Code", "Msg"] },
  GloopDrawCard: { protoId: 5831, className: "GloopDrawCard", param: ["poolId", "drawCnt"], response: ["ItemData", "ExtraData", "BoxData", "Code", "Msg"] },
  ShopMainInfo: { protoId: 5850, className: "ShopMainInfo", param: ["ShopId"], response: ["NextRefreshTime", "GoodsData", "Code", "Msg"] },
  ShopExchange: { protoId: 5851, className: "ShopExchange", param: ["ShopId", "GoodsId", "ExcahngeCount"], response: ["ExchangeAwards", "GoodsData", "Code", "Msg"] },
  TakeDaily: { protoId: 5880, className: "TakeDaily", param: ["Id"], response: ["Awards", "Code", "Msg"] },
  TakeAccumulate: { protoId: 5881, className: "TakeAccumulate", param: ["Id"], response: ["Awards", "Code", "Msg"] },
  TakeGuide: { protoId: 5882, className: "TakeGuide", param: ["Id"], response: ["Awards", "Code", "Msg"] },
  RefreshChapter: { protoId: 5883, className: "RefreshChapter", response: ["CurChapter", "CurMineChapter", "ChapterManagerData", "MineChapterManagerData", "Code", "Msg"] },
  ArenaRankInfo: { protoId: 5900, className: "ArenaRankInfo", param: ["kingRank"], response: ["CurrRanking", "CurrScore", "RankList", "kingRank"] },
  ArenaRefreshList: { protoId: 5901, className: "ArenaRefreshList", response: ["EnemyList"] },
  ArenaChallenge: { protoId: 5902, className: "ArenaChallenge", param: ["TargetPlayerId", "RevengeRecordId"], response: ["SelfScore", "EnemyScore", "FightResult", "PlayerInfo", "TargetInfo", "DownloadUrl", "FightInfo", "Statistisc", "Flag"] },
  SetBattleLineup: { protoId: 5920, className: "SetBattleLineup", param: ["Type", "BlopIds"], response: ["Code", "Msg"] },
  GetBattleLineup: { protoId: 5921, className: "GetBattleLineup", param: ["PlayerUid", "Type"], response: ["Code", "Msg", "GloopIds", "WingGroupIds", "FashionIds", "SeniorWingIds"] },
  Debug_Privilege: { protoId: 5940, className: "Debug_Privilege", param: ["ProudctId"], response: ["Code", "Msg"] },
  Get_Privilege_Rewards: { protoId: 5941, className: "Get_Privilege_Rewards", param: ["typeId"], response: ["Rewards", "Code", "Msg"] },
  Get_GoodLuck_Rewards: { protoId: 5945, className: "Get_GoodLuck_Rewards", param: ["typeId"], response: ["Rewards", "Code", "Msg"] },
  Pay_Muilt_Recharge: { protoId: 5946, className: "Pay_Muilt_Recharge", param: ["ProId"], response: ["Code", "Msg"] },
  Get_Muilt_Recharge_Rewards: { protoId: 5947, className: "Get_Muilt_Recharge_Rewards", param: ["ProId", "Day"], response: ["Rewards", "Code", "Msg"] },
  Refresh_Activity_Data: { protoId: 5948, className: "Refresh_Activity_Data", param: ["ActId"], response: ["Code", "Msg"] },
  Get_All_Muilt_Recharge_Rewards: { protoId: 5949, className: "Get_All_Muilt_Recharge_Rewards", response: ["Rewards", "Code", "Msg"] },
  ConsumeChat: { protoId: 5950, className: "ConsumeChat", param: ["ChannelType", "Count"], response: ["Code", "Msg"] },
  ReportSubscribe: { protoId: 5960, className: "ReportSubscribe", param: ["Id", "State"], response: ["Code", "Msg"] },
  ReportSubscribeMulti: { protoId: 5961, className: "ReportSubscribeMulti", param: ["Id", "State"], response: ["Code", "Msg"] },
  ActBingoInfo: { protoId: 5970, className: "ActBingoInfo", response: ["Code", "Msg"] },
  ActBingoPlay: { protoId: 5971, className: "ActBingoPlay", param: ["PlayCount"], response: ["Code", "Msg", "GridIds", "LineIds", "GridRewards", "LineRewards"] },
  ActBingoGetProgressReward: { protoId: 5972, className: "ActBingoGetProgressReward", param: ["LineProgress", "SelectItemId"], response: ["Code", "Msg", "Rewards"] },
  DomainQueryMain: { protoId: 6000, className: "DomainQueryMain", response: ["Code", "Msg", "Ph", "Self", "Master", "BBQ", "Assist", "FarmData"] },
  DomainQueryList: { protoId: 6001, className: "DomainQueryList", param: ["Type"], response: ["Code", "Msg", "Data"] },
  DomainQueryOther: { protoId: 6002, className: "DomainQueryOther", param: ["PlayerUid"], response: ["Code", "Msg", "Self", "Master", "Slaves", "FarmData", "SelfFarmData", "SelfBBQData", "UnlockStatus"] },
  DomainQueryReports: { protoId: 6003, className: "DomainQueryReports", response: ["Code", "Msg", "Data"] },
  DomainPush: { protoId: 6004, className: "DomainPush", response: ["Data"] }, // push
  DomainCheckPh: { protoId: 6005, className: "DomainCheckPh", response: ["Code", "Msg", "cdLeft", "cd", "ph"] },
  DomainCheckUpdate: { protoId: 6006, className: "DomainCheckUpdate", response: ["Code", "Msg", "Data"] },
  DomainConquer: { protoId: 6010, className: "DomainConquer", param: ["PlayerUid"], response: ["Code", "Msg", "DownloadUrl", "PlayerInfo", "TargetInfo", "FightInfo"] },
  DomainConquerMaster: { protoId: 6011, className: "DomainConquerMaster", param: ["PlayerUid", "MasterUid"], response: ["Code", "Msg", "DownloadUrl", "PlayerInfo", "TargetInfo", "FightInfo"] },
  DomainRelease: { protoId: 6012, className: "DomainRelease", param: ["PlayerUid"], response: ["Code", "Msg"] },
  DomainRevolt: { protoId: 6013, className: "DomainRevolt", response: ["Code", "Msg", "DownloadUrl", "PlayerInfo", "TargetInfo", "FightInfo"] },
  DomainCoinCollect: { protoId: 6014, className: "DomainCoinCollect", response: ["Code", "Msg", "RealCount"] },
  DomainBBQOccupy: { protoId: 6020, className: "DomainBBQOccupy", param: ["PlayerUid", "Occupant"], response: ["Code", "Msg", "DownloadUrl", "PlayerInfo", "TargetInfo", "FightInfo"] },
  DomainBBQAbandon: { protoId: 6021, className: "DomainBBQAbandon", param: ["PlayerUid"], response: ["Code", "Msg"] },
  DomainBBQClaim: { protoId: 6022, className: "DomainBBQClaim", param: ["Type", "Skip"], response: ["Code", "Msg", "Rewards"] },
  DomainDelRobBBQ: { protoId: 6023, className: "DomainDelRobBBQ", param: ["Type"] }, // one-way
  DomainReportRead: { protoId: 6030, className: "DomainReportRead", param: ["ReportId"], response: ["Code", "Msg", "Data"] },
  DomainReportDel: { protoId: 6031, className: "DomainReportDel", param: ["ReportId"], response: ["Code", "Msg", "Data"] },
  DomainRandomBBQ: { protoId: 6032, className: "DomainRandomBBQ", param: ["Type"], response: ["Code", "Msg", "Domains"] },
  DomainHelpRelease: { protoId: 6033, className: "DomainHelpRelease", param: ["SelfUid", "SlaveUid", "SlaveMasterUid"], response: ["Code", "Msg", "DownloadUrl", "PlayerInfo", "TargetInfo", "FightInfo", "Rewards"] },
  DomainFarmCropPlant: { protoId: 6036, className: "DomainFarmCropPlant", param: ["CropSeedId", "PlotId"], response: ["Code", "Msg", "FarmData"] },
  DomainFarmCropWatering: { protoId: 6037, className: "DomainFarmCropWatering", param: ["TargetUid", "TargetCropUid", "RelationShipType"], response: ["Code", "Msg", "FarmData", "RecordId", "RewardId", "Rewards"] },
  DomainFarmCropGetStageReward: { protoId: 6038, className: "DomainFarmCropGetStageReward", param: ["CropUid", "Stage"], response: ["Code", "Msg", "FarmData", "Rewards"] },
  DomainFarmCropHarvest: { protoId: 6039, className: "DomainFarmCropHarvest", param: ["CropUid"], response: ["Code", "Msg", "FarmData", "Rewards"] },
  DomainFarmCropDealEvent: { protoId: 6040, className: "DomainFarmCropDealEvent", param: ["CropUid", "TarPlayerId", "RelationShipType"], response: ["Code", "Msg", "FarmData", "Crop"] },
  DomainFarmCropTake: { protoId: 6041, className: "DomainFarmCropTake", param: ["CropUid", "TarPlayerId"], response: ["Code", "Msg", "FarmData", "MasterFarmData", "Rewards"] },
  DomainFarmCropThank: { protoId: 6042, className: "DomainFarmCropThank", param: ["LogId"], response: ["Code", "Msg", "CropLogs"] },
  DomainFarmCropRecord: { protoId: 6043, className: "DomainFarmCropRecord", param: ["CropUid", "TarPlayerId"], response: ["Code", "Msg", "Logs", "Crop"] },
  DomainFarmCropStealTake: { protoId: 6044, className: "DomainFarmCropStealTake", response: ["Code", "Msg", "FarmData", "Rewards"] },
  DomainFarmCropHelpSteal: { protoId: 6045, className: "DomainFarmCropHelpSteal", param: ["CropUid", "TarPlayerId", "RelationShipType"], response: ["Code", "Msg", "Rewards", "DownloadUrl", "PlayerInfo", "TargetInfo", "FightInfo"] },
  DomainFarmCropHelpEventTake: { protoId: 6046, className: "DomainFarmCropHelpEventTake", response: ["Code", "Msg", "FarmData", "Rewards"] },
  DomainFarmCropExchange: { protoId: 6047, className: "DomainFarmCropExchange", param: ["ItemId", "ItemCount"], response: ["Code", "Msg", "Rewards"] },
  UseDecorate: { protoId: 6050, className: "UseDecorate", param: ["Id"], response: ["Code", "Msg"] },
  ClickDecorate: { protoId: 6051, className: "ClickDecorate", param: ["Id"], response: ["Code", "Msg"] },
  UseGloopAvatar: { protoId: 6052, className: "UseGloopAvatar", param: ["GloopId"], response: ["Code", "Msg"] },
  Get_progress_rank: { protoId: 6060, className: "Get_progress_rank", response: ["RankInfo", "RankIndex", "Code", "Msg"] },
  Get_guild_fp_rank: { protoId: 6061, className: "Get_guild_fp_rank", response: ["RankInfo", "RankIndex", "Code", "Msg"] },
  WingUnwear: { protoId: 6070, className: "WingUnwear", param: ["WingId"], response: ["Code", "Msg"] },
  WingWear: { protoId: 6071, className: "WingWear", param: ["WingId", "GloopId"], response: ["Code", "Msg"] },
  WingReplace: { protoId: 6072, className: "WingReplace", param: ["WingId", "TargetGloopId", "OldGloopId"], response: ["Code", "Msg"] },
  WingUpgrade: { protoId: 6073, className: "WingUpgrade", param: ["WingId"], response: ["Code", "Msg", "IsUpgrade"] },
  WingDraw: { protoId: 6074, className: "WingDraw", param: ["DrawCount"], response: ["Code", "Msg", "Rewards"] },
  RechargeActGetReward: { protoId: 6080, className: "RechargeActGetReward", param: ["ActId", "TaskId"], response: ["Code", "Msg", "Rewards"] },
  TestWorldBossFight: { protoId: 6091, className: "TestWorldBossFight", param: ["Dmg", "BlopId"] }, // one-way
  GetWorldBossRank: { protoId: 6092, className: "GetWorldBossRank", param: ["Type"], response: ["Code", "Msg", "Type", "RankInfo", "RankIndex"] },
  TestGetWorldBossRank: { protoId: 6093, className: "TestGetWorldBossRank", param: ["Type"], response: ["Code", "Msg", "Type", "RankInfo", "RankIndex"] },
  TestSetBossId: { protoId: 6094, className: "TestSetBossId", param: ["Id"] }, // one-way
  TestSaveDb: { protoId: 6095, className: "TestSaveDb", response: ["Code", "Msg"] },
  Bind_Invite_Data: { protoId: 6100, className: "Bind_Invite_Data", param: ["BindPlayerUid"], response: ["Code", "Msg"] },
  Get_Invite_Friends: { protoId: 6101, className: "Get_Invite_Friends", response: ["Code", "Msg", "Friends"] },
  LinkageCardGetCDK: { protoId: 6105, className: "LinkageCardGetCDK", param: ["CardId"], response: ["Code", "Msg", "CardCDK"] },
  LinkageCardUseCDK: { protoId: 6106, className: "LinkageCardUseCDK", param: ["CardCDK"], response: ["Code", "Msg", "CardId"] },
  LinkageCardDraw: { protoId: 6107, className: "LinkageCardDraw", param: ["Version"], response: ["Code", "Msg", "Rewards"] },
  LinkageCardRefresh: { protoId: 6108, className: "LinkageCardRefresh", response: ["Code", "Msg"] },
  Mount_Upgrade: { protoId: 6110, className: "Mount_Upgrade", param: ["MountId", "Type"], response: ["Code", "Msg"] },
  Mount_Wear: { protoId: 6111, className: "Mount_Wear", param: ["MountId"], response: ["Code", "Msg"] },
  Mount_Unwear: { protoId: 6112, className: "Mount_Unwear", response: ["Code", "Msg"] },
  Mount_Skill_Wear: { protoId: 6113, className: "Mount_Skill_Wear", param: ["MountId"], response: ["Code", "Msg"] },
  Mount_Skill_Unwear: { protoId: 6114, className: "Mount_Skill_Unwear", param: ["Type"], response: ["Code", "Msg"] },
  FashionUnwear: { protoId: 6120, className: "FashionUnwear", param: ["FashionId", "GloopId"], response: ["Code", "Msg"] },
  FashionWear: { protoId: 6121, className: "FashionWear", param: ["FashionId", "GloopId"], response: ["Code", "Msg"] },
  FashionUnlock: { protoId: 6122, className: "FashionUnlock", param: ["FashionId"], response: ["Code", "Msg"] },
  GVGLeave: { protoId: 6200, className: "GVGLeave", response: ["Code", "Msg"] },
  GVGBroadcast: { protoId: 6201, className: "GVGBroadcast", response: ["Data"] }, // push
  GVGMarch: { protoId: 6202, className: "GVGMarch", param: ["TargetId", "TimeLong"], response: ["Code", "Msg"] },
  GVGSpeedUpMarch: { protoId: 6203, className: "GVGSpeedUpMarch", response: ["Code", "Msg"] },
  GVGRelive: { protoId: 6204, className: "GVGRelive", response: ["Code", "Msg"] },
  GVGSetLineup: { protoId: 6205, className: "GVGSetLineup", param: ["BlopIds"], response: ["Code", "Msg"] },
  GVGFightCity: { protoId: 6206, className: "GVGFightCity", param: ["TargetId"], response: ["Code", "Msg"] },
  GVGFightPlayer: { protoId: 6207, className: "GVGFightPlayer", param: ["TargetId"], response: ["ret", "Code", "Msg"] },
  GVGReborn: { protoId: 6208, className: "GVGReborn", response: ["Code", "Msg"] },
  GVGRank: { protoId: 6209, className: "GVGRank", param: ["RankType"], response: ["Data", "Code", "Msg"] },
  GVGSettlement: { protoId: 6210, className: "GVGSettlement", response: ["Data"] }, // push
  GVGBattleReport: { protoId: 6211, className: "GVGBattleReport", response: ["Code", "Msg", "Data"] },
  GVGGetEnemy: { protoId: 6212, className: "GVGGetEnemy", response: ["Code", "Msg", "Data"] },
  GVGGetLastTimeRank: { protoId: 6213, className: "GVGGetLastTimeRank", param: ["GuildId"], response: ["Code", "Msg", "Data"] },
  GVGRegiser: { protoId: 6214, className: "GVGRegiser", param: ["UserId", "ActorId"], response: ["Code", "Data"] },
  BaoKuDraw: { protoId: 6250, className: "BaoKuDraw", param: ["DrawCount"], response: ["Code", "Msg", "CurrType", "Data", "ExtReward"] },
  SeniorWingUpgrade: { protoId: 6260, className: "SeniorWingUpgrade", param: ["SeniorWingId"], response: ["Code", "Msg", "NewLevel"] },
  SeniorWingWear: { protoId: 6261, className: "SeniorWingWear", param: ["SeniorWingId", "TargetWingId"], response: ["Code", "Msg", "ExtraWingId", "ExtraSeniorWingId"] },
  SeniorWingUnwear: { protoId: 6262, className: "SeniorWingUnwear", param: ["SeniorWingId"], response: ["Code", "Msg"] },
  RoleQuestionnaire: { protoId: 6300, className: "RoleQuestionnaire", param: ["Sid", "AppId", "PlatformName"], response: ["Code", "Msg", "Sid", "Rewards"] },
  PopQueueSetMap: { protoId: 6330, className: "PopQueueSetMap", param: ["Type", "QueueId"] }, // one-way
  ActPreviewGetReward: { protoId: 6331, className: "ActPreviewGetReward", param: ["ActPreviewId"], response: ["Code", "Msg", "Rewards"] },
  LineUpRecommendGetReward: { protoId: 6332, className: "LineUpRecommendGetReward", param: ["LineUpId"], response: ["Code", "Msg", "Rewards"] },
  NewVipGetReward: { protoId: 6350, className: "NewVipGetReward", param: ["Level", "Selects", "SelectType"], response: ["Code", "Msg", "Rewards", "Selects", "SelectType"] },
  NewVipGetDailyReward: { protoId: 6351, className: "NewVipGetDailyReward", param: ["Selects", "SelectType"], response: ["Code", "Msg", "Rewards", "Selects", "SelectType"] },
  NewVipGetExp: { protoId: 6352, className: "NewVipGetExp", response: ["Code", "Msg", "CurrExp", "AddExp"] },
  PersistClientSet: { protoId: 6360, className: "PersistClientSet", param: ["type", "intData", "strData"], response: ["Code", "Msg", "intData", "strData"] },
  GuardComprehend: { protoId: 6400, className: "GuardComprehend", param: ["GuardId", "RuleId", "LockHoles"], response: ["Code", "Msg"] },
  GuardReplace: { protoId: 6401, className: "GuardReplace", param: ["GuardId", "RuleId"], response: ["Code", "Msg"] },
  GuardWear: { protoId: 6402, className: "GuardWear", param: ["GuardId", "GloopId"], response: ["Code", "Msg"] },
  GuardGetRecord: { protoId: 6403, className: "GuardGetRecord", param: ["GuardId", "RuleId"], response: ["Code", "Msg", "Data"] },
  GuardSetting: { protoId: 6404, className: "GuardSetting", param: ["GuardId", "RuleId", "Quality", "Attrs"], response: ["Code", "Msg"] },
  GuardSetHoleLock: { protoId: 6405, className: "GuardSetHoleLock", param: ["GuardId", "RuleId", "HoleId"], response: ["Code", "Msg"] },
  BirthdayPartyInfo: { protoId: 6420, className: "BirthdayPartyInfo", response: ["Code", "Msg", "Data"] },
  BirthdayPartyBuildCake: { protoId: 6421, className: "BirthdayPartyBuildCake", param: ["Count"], response: ["Code", "Msg"] },
  BirthdayPartyFreeTake: { protoId: 6422, className: "BirthdayPartyFreeTake", response: ["Code", "Msg", "Rewards"] },
  BirthdayPartyLevelTake: { protoId: 6423, className: "BirthdayPartyLevelTake", param: ["type", "Selects", "SelectType"], response: ["Code", "Msg", "Rewards"] },
  BirthdayPartyGetRank: { protoId: 6424, className: "BirthdayPartyGetRank", response: ["Code", "Msg", "Data", "Rank", "Score", "AllLevel"] },
  GetVersionRewards: { protoId: 6440, className: "GetVersionRewards", param: ["version"], response: ["Code", "Msg"] },
  GetAdventurerInfo: { protoId: 6450, className: "GetAdventurerInfo", response: ["Code", "Msg", "Issue", "ActId", "StartTime"] },
  GetAdventurerRank: { protoId: 6451, className: "GetAdventurerRank", response: ["Code", "Msg", "RankInfo", "RankIndex"] },
  GetAdventurerRankTop: { protoId: 6452, className: "GetAdventurerRankTop", response: ["Code", "Msg", "RankInfo"] },
  GameTokenBuyProduct: { protoId: 6460, className: "GameTokenBuyProduct", param: ["ProductId"], response: ["Code", "Msg", "ProductId", "Items"] },
  GetGameTokenProcessReward: { protoId: 6461, className: "GetGameTokenProcessReward", param: ["RewardId"], response: ["Code", "Msg", "RewardId", "Items"] },
  Blop_Awaken_Progress_Bar: { protoId: 6465, className: "Blop_Awaken_Progress_Bar", param: ["blopId", "shard"], response: ["Code", "Msg"] },
  Blop_Awaken_Summon: { protoId: 6466, className: "Blop_Awaken_Summon", param: ["blopId"], response: ["Rewards", "Code", "Msg"] },
  WeekBattlePassTakeFreeReward: { protoId: 6470, className: "WeekBattlePassTakeFreeReward", param: ["CfgId"], response: ["Rewards", "Code", "Msg"] },
  WeekBattlePassTakePaidReward: { protoId: 6471, className: "WeekBattlePassTakePaidReward", param: ["CfgId"], response: ["Rewards", "Code", "Msg"] },
  OpenTreasureHunt: { protoId: 6475, className: "OpenTreasureHunt", response: ["Code", "Msg", "ActInfo"] },
  OpreationTreasureHunt: { protoId: 6476, className: "OpreationTreasureHunt", param: ["BlockId"], response: ["Code", "Msg", "TreasureId", "ActInfo", "Rewards", "BlockId"] },
  GetTreasureHuntRewards: { protoId: 6477, className: "GetTreasureHuntRewards", param: ["level", "SelectItemIds", "SelectType"], response: ["Code", "Msg", "Rewards", "ActInfo"] },
  GetTreasureHuntTotalRewards: { protoId: 6478, className: "GetTreasureHuntTotalRewards", param: ["total", "SelectItemIds", "SelectType"], response: ["Code", "Msg", "Rewards", "ActInfo"] },
  FightDataCheck: { protoId: 7000, className: "FightDataCheck", param: ["Info"], maxBytes: MAX_MESSAGE_BYTES }, // one-way
  FightEnterBossFight: { protoId: 7001, className: "FightEnterBossFight", param: ["FightResult", "CurProcessID"] }, // one-way
  FightGetInputData: { protoId: 7002, className: "FightGetInputData", param: ["FightType", "TargetId"], response: ["Code", "Msg", "Data"] },
  ClientGM: { protoId: 8001, className: "ClientGM", param: ["Cmd"] }, // one-way
  VipFlag: { protoId: 8002, className: "VipFlag", response: ["Mark", "Open"] },
} as const satisfies Record<string, MessageInfo<FieldName>>;

/** Fields of responses that are always compressed with zlib, by message ID and index of the field. */
export const MessageProtoZipInfo: Readonly<Record<number, Readonly<Record<number, 1>>>> = { 5804: { 0: 1 } };
