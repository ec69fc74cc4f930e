/**
 * Events that trigger each badge check. They are listed by name, because some features declare their events
 * later.
 */
export const eventsByCheck = {
  checkGoods: ["GAME_DATA_GOODS"],
  checkHandbook: ["GAME_DATA_HANDBOOK", "HANDBOOK_RED_DOT"],
  checkRoleHandbook: ["GAME_DATA_HANDBOOK_ROLE"],
  checkPersonalMastery: ["MASTERY_REDPOINT"],
  checkResearch: ["RESEARCH_REDPOINT"],
  checkMineRank: ["MINE_RAND_REDDOT_UPDATE"],
  checkSevenWelfare: ["SEVENWELFARE_REDDOT_UPDATE"],
  onUpdateNum: ["GAME_DATA_USER"],
  checkDraw: ["DRAW_RED_UPDATE"],
  checkArtifactForge: ["ARTIFACT_FORGE_FREE"],
  checkDrawRoleForever: ["DRAW_ROLE_FREE"],
  checkDrawWing: ["DRAW_WING_FREE"],
  checkFreeDiamond: ["FREE_DIAMOND_REDPOINT"],
  checkAll: ["GAME_PLAYER_INIT"],
  checkBattlePass: ["BATTLEPASS_REDDOT_UPDATE"],
  checkShareAct: ["SHARE_TASK_REDPOINT"],
  checkGuild: ["GUILD_REDPOINT"],
  checkGuildGvg: ["GUILD_GVG_REDPOINT"],
  checkChampionship: ["RUNCHAMPION_REDDOT_UPDATE"],
  checkNewRole: ["FIRST_RECHARGE_REDPOINT"],
  checkMineChampionships: ["MINECHAMPIONSHIPS_UPDATA"],
  checkWelfares: ["WELFARE_UPDATE"],
  checkFund: ["FUND_INFO_UPDATE"],
  checkPrivileges: ["PRIVILEGE_UPDATE"],
  checkCookieFactory: ["COOKIEFACTORY_STORE_FREE"],
  checkIsVip: ["VIP_CHANGE", "VIP_STATE_CHANGE"],
  checkPVPArena: ["ARENA_PVP_REDPOINT_UPDATE"],
  checkDrawHeroWeek: ["DRAW_HERO_WEEK_REDPOINT"],
  checkDiamondDrawWeek: ["DIAMOND_DRAW_WEEK_REDPOINT"],
  checkBingo: ["BINGO_RED_POINT"],
  checkCeleTask: ["CELE_TASKS_RED_POINT"],
  checkLuckyCard: ["LUCKY_DATA_RED_POINT"],
  checkParty: ["PARTY_DAILY_RED_POINT", "PARTY_LEVEL_RED_POINT", "PARTY_SERVER_LEVEL"],
  checkHourlyRed: ["TIME_HOURLY"],
  checkTerritoryServerRed: ["TERRITORY_SERVER_RED_UPDATE"],
  checkTerritoryReportRed: ["TERRITORY_REPORT_RED_UPDATE"],
  checkTerritoryTributeRed: ["TERRITORY_TRIBUTE_RED_UPDATE"],
  checkTerritoryBBQRed: ["TERRITORY_BBQ_RED_UPDATE"],
  checkDecorate: ["DECORATE_HEAD_RED", "DECORATE_HEADFRAME_RED", "DECORATE_TITLE_RED", "DECORATE_BUBBLE_RED"],
  checkMultiRecharge: ["MULTI_REWARDS_CHANGE"],
  checkLinkage86: ["LINKAGE86_RED"],
  checkDrawRolePrivilege: ["PRIVILEGE_UPDATE", "PRIVILEGE_RED"],
  checkArtifactRed: ["ROLE_ARTIFACT_UPDATE"],
  checkEquipSKill: ["SKILL_EQUIP_RED"],
  checkEquipPartner: ["PARTNER_EQUIP_RED"],
  checkTiangong: ["TIAN_GONG_RED"],
  checkNewHandAccumulateRecharge: ["NEW_HAND_ACCUMULATE_RECHARGE_STATS"],
  checkAccumulateRecharge: ["ACCUMULATE_RECHARGE_STATS"],
  checkLinkageCard: ["LINKAGE_CARD_RED"],
  checkWorldBoss: ["WORLDBOSS_REDPINT_UPDATE"],
  checkMount: ["MOUNT_JUNIOR_DATA_UPDATE", "MOUNT_SENNIOR_DATA_UPDATE", "MOUNT_EQUIP_BATTLE_UPDATE"],
  updateLock: ["SYSTEM_UNLOCK"],
  checkVipRed: ["VIP_DATA_USER"],
  checkProgressChampionships: ["PROGRESS_CHAMPION_UPDATE"],
  checkFriendsApplies: ["FRIENDS_APPLY_SYNC"],
  checkPrivateUnread: ["CHAT_PRIVATE_RED_SYNC", "CHAT_CURRENT_PRIVATE_SESSIONS_SYNC", "CHAT_REFRESH"],
} as const;

/** Throttled events, because a single server response can trigger them many times. */
// biome-ignore format: a compact lookup table
export const throttledEvents = [
  "MINE_RAND_REDDOT_UPDATE", "SEVENWELFARE_REDDOT_UPDATE", "BATTLEPASS_REDDOT_UPDATE", "HANDBOOK_RED_DOT",
  "MASTERY_REDPOINT", "DRAW_RED_UPDATE", "FREE_DIAMOND_REDPOINT", "GUILD_REDPOINT",
  "RUNCHAMPION_REDDOT_UPDATE", "FIRST_RECHARGE_REDPOINT", "ARENA_PVP_REDPOINT_UPDATE",
  "DRAW_HERO_WEEK_REDPOINT", "DIAMOND_DRAW_WEEK_REDPOINT", "BINGO_RED_POINT", "CELE_TASKS_RED_POINT",
  "LUCKY_DATA_RED_POINT", "TERRITORY_RED_UPDATE", "DECORATE_HEAD_RED", "DECORATE_HEADFRAME_RED",
  "DECORATE_TITLE_RED", "DECORATE_BUBBLE_RED", "LINKAGE86_RED", "PRIVILEGE_RED", "SKILL_EQUIP_RED",
  "PARTNER_EQUIP_RED", "TIAN_GONG_RED", "LINKAGE_CARD_RED", "WORLDBOSS_REDPINT_UPDATE",
] as const;

/**
 * Badge checks to run after a login. Unread messages aren't included, because they arrive over the chat's own
 * connection.
 */
// biome-ignore format: a compact lookup table
export const loginChecks = [
  "checkMail", "checkGoods", "checkPersonalMastery", "checkResearch", "checkMineRank", "checkSevenWelfare",
  "checkRemains", "checkDraw", "checkFreeDiamond", "checkBattlePass", "checkShareAct", "checkGuild",
  "checkChampionship", "checkNewRole", "checkMineChampionships", "checkArtifactForge",
  "checkDrawRoleForever", "checkDrawWing", "checkWelfares", "checkFund", "checkPrivileges",
  "checkCookieFactory", "checkIsVip", "checkPVPArena", "checkDrawHeroWeek", "checkBingo", "checkCeleTask",
  "checkLuckyCard", "checkParty", "checkDiamondDrawWeek", "checkTerritoryBBQRed", "checkTerritoryServerRed",
  "checkTerritoryReportRed", "checkTerritoryTributeRed", "checkDecorate", "checkMultiRecharge",
  "checkLinkage86", "checkLinkageCard", "checkDrawRolePrivilege", "checkEquipSKill", "checkEquipPartner",
  "checkTiangong", "checkNewHandAccumulateRecharge", "checkAccumulateRecharge", "checkWorldBoss",
  "checkFashion", "checkMount", "checkProgressChampionships", "checkVipRed", "checkFriendsApplies",
  "checkSeniorWing",
] as const;
