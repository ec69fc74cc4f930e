import type { MessageName } from "#scripts/protocol/client_protocols";

// biome-ignore format: a compact lookup table
const names: readonly MessageName[] = [
  "TickOut", "Get_Mail_Rewards", "See_Mail", "Get_Seven_Task_Reward", "PropUpgrade", "GloopUpgrade", "TasksGetReward",
  "TaskTest", "OpenItemBox", "Draw_Card", "Draw_Refresh", "EquipWear", "EquipUpgrade", "SkillWear", "SkillUpgrade",
  "PartnerWear", "PartnerUpgrade", "Preview_Extra_Hook_Reward", "Get_Hook_Reward", "ADSGetReward", "DungeonEnter",
  "DungeonFinish", "DungeonCheck", "GloopGotoBattle", "LoginRewardRecordQuery", "LoginRewardRecordPush",
  "LoginRewardGet", "ResearchCenterOpen", "ResearchNodeEnhance", "ResearchCompleteNow", "MasteryEnhance",
  "MasteryReset", "Quen_Ching", "Lock_Contract", "GuildTechEnchance", "GuildTechReset", "GuildDisband", "GuildLeave",
  "GuildList", "GuildSearch", "GuildSetting", "GuildMemberMgr", "GuildMainInfo", "Get_Champion_rank",
  "Update_Champion_rank", "Set_Display_Blop_Id", "Set_Battle_Blop_Id", "Get_Champion_Rewards",
  "Get_Mine_Champion_rank", "Update_Mine_Champion_rank", "Get_Mine_Champion_Rewards", "Set_Mine_Display_Blop_Id",
  "ArtifactDraw", "ArtifactExtraReward", "ShopMainInfo", "ShopExchange", "GloopActivate", "GloopPromote", "TakeDaily",
  "TakeAccumulate", "Debug_Privilege", "Get_Privilege_Rewards", "DungeonSweep", "TakeGuide", "RefreshChapter",
  "RoleDraw", "ConsumeChat", "ReportSubscribe", "AlterGuideIcon", "AlterGuideJoinType", "ImpeachPresident",
  "DisplayCardInfo", "Up_Load_City", "GloopCollectionEnhance", "CollectionEnhance", "DomainQueryMain",
  "DomainQueryList", "DomainQueryOther", "DomainConquer", "DomainRelease", "DomainRevolt", "UseDecorate",
  "ClickDecorate", "WingUpgrade", "WingDraw", "WingWear", "WingReplace", "WingUnwear", "ClientGM",
  "Pay_Muilt_Recharge", "Get_Muilt_Recharge_Rewards", "Get_All_Muilt_Recharge_Rewards",
];

/** Responses that a headless client only logs. Their effects arrive as changes to the player's record. */
export const loggedResponses: ReadonlySet<string> = new Set(names);
