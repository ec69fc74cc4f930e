import type { MessageName } from "#scripts/protocol/client_protocols";

/**
 * How a command fills one value of a message. A number or string is the default, and the typed argument is
 * converted to the same type. A function does its own conversion. `always` is a fixed value.
 */
export type Field = number | string | ((token: unknown) => unknown) | { readonly always: unknown };

export interface CommandGroup {
  /** Message and its values in order, by command name. */
  commands: Readonly<Record<string, readonly [MessageName, ...Field[]]>>;
  /** 1: the values follow the command's name directly. Otherwise the client's number stands between them. */
  valuesFrom?: 1;
  /** Whether the response has no callback, and an empty value counts as missing. */
  hasNoCallback?: true;
  /** What to log: the values sent, or the message and what was typed. */
  log?: "values" | "message";
}

const always = (value: unknown) => ({ always: value });
const asTyped = (token: unknown) => token;
const asNumber = (token: unknown) => (token === undefined ? undefined : Number(token));

/**
 * Commands that each send a message. If two commands send the same message, the callback of the later one
 * receives the response.
 */
export const messageCommands: readonly CommandGroup[] = [
  {
    commands: {
      drawRefresh: ["Draw_Refresh"],
      getHookReward: ["Get_Hook_Reward"],
      previewExtraHookReward: ["Preview_Extra_Hook_Reward"],
      c1: ["Get_Champion_rank"],
      cc1: ["Get_Mine_Champion_rank"],
      after_login: ["AfterLogin"],
      champion_progress_rank: ["ProgressChampionGetRankList"],
      af2: ["ArtifactExtraReward"],
      g3: ["ImpeachPresident"],
      mu3: ["Get_All_Muilt_Recharge_Rewards"],
      login_reward_record: ["LoginRewardRecordQuery"],
      login_reward_get: ["LoginRewardGet"],
      linkage_card_draw: ["LinkageCardDraw"],
      linkage_card_refresh: ["LinkageCardRefresh"],
      getReward: ["TasksGetReward", "10001"],
      taskTest: ["TaskTest", "kill_enemy_count", 1, 1, 1, asTyped, asTyped],
      openItemBox: ["OpenItemBox", 7000, 1, 1],
      drawCard: ["Draw_Card", "1", "min_draw"],
      getMailRewards: ["Get_Mail_Rewards", 0],
      seeMail: ["See_Mail", 0],
      openAdRewards: ["ADSGetReward", 152],
      openSevenTaskReward: ["Get_Seven_Task_Reward", 1],
      c2: ["Update_Champion_rank", 2],
      cc2: ["Update_Mine_Champion_rank", 2],
      c3: ["Set_Display_Blop_Id", always(19010001)],
      cc4: ["Set_Mine_Display_Blop_Id", always(19010001)],
      c4: ["Set_Battle_Blop_Id", always("19010001")],
      c5: ["Get_Champion_Rewards", 1],
      cc3: ["Get_Mine_Champion_Rewards", 1],
      af1: ["ArtifactDraw", 1, 1],
      g1: ["AlterGuideIcon", 1],
      g2: ["AlterGuideJoinType", 1, 1],
      mu1: ["Pay_Muilt_Recharge", ""],
      mu2: ["Get_Muilt_Recharge_Rewards", "", 1],
      role_draw: ["RoleDraw", 1],
      mastery_enhance: ["MasteryEnhance", 0, 0],
      mastery_reset: ["MasteryReset", 0],
      quenching: ["Quen_Ching", 1],
      lock: ["Lock_Contract", 1, "1"],
      rank: ["Get_Rank_List", 1000],
      rank2: ["Get_Rank_Mine_Reward", 101, 1000],
      upgrade: ["PropUpgrade", always(1), "HpProp", 1],
      linkage_card_get_cdk: ["LinkageCardGetCDK", 0],
      linkage_card_use_cdk: ["LinkageCardUseCDK", ""],
    },
  },
  {
    log: "values",
    commands: {
      guild_disband: ["GuildDisband"],
      guild_leave: ["GuildLeave"],
      guild_list: ["GuildList"],
      guild_sign: ["GuildSign"],
      guild_maininfo: ["GuildMainInfo"],
      refresh_chapter: ["RefreshChapter"],
      act_bingo_info: ["ActBingoInfo"],
      gloop_active: ["GloopActivate", 1],
      gloop_promote: ["GloopPromote", 1],
      guild_create: ["GuildCreate", "name1", 1, 1, 1],
      guild_join: ["GuildJoin", 1],
      guild_search: ["GuildSearch", 1],
      guild_setting: ["GuildSetting", "name_change1", 1, 1, 1, ""],
      guild_membermgr: ["GuildMemberMgr", 1, 1, ""],
      tech_enhance: ["GuildTechEnchance", 1, 1],
      tech_reset: ["GuildTechReset", 1],
      shop_maininfo: ["ShopMainInfo", 1],
      shop_exchange: ["ShopExchange", 1, 1, 1],
      take_daily: ["TakeDaily", 1],
      take_accumulate: ["TakeAccumulate", 1],
      take_guide: ["TakeGuide", 1],
      consume_chat: ["ConsumeChat", 1, 1],
      report_subscribe: ["ReportSubscribe", 1, 1],
      display_card_info: ["DisplayCardInfo", 0, 0],
      up_load_city: ["Up_Load_City", 0],
      gloop_collection_enchance: ["GloopCollectionEnhance", 1],
      use_decorate: ["UseDecorate", 1],
      click_decorate: ["ClickDecorate", 1],
      act_bingo_play: ["ActBingoPlay", 1],
      act_bingo_get_progress_reward: ["ActBingoGetProgressReward", 0],
    },
  },
  {
    log: "message",
    commands: {
      pr1: ["Debug_Privilege", "H5_P20551_LifeCard"],
      pr2: ["Get_Privilege_Rewards", 1],
      wingupgrade: ["WingUpgrade", 11150100],
      wingdraw: ["WingDraw", 1],
      pr3: ["DungeonSweep", 1001, 1, 1],
    },
  },
  {
    valuesFrom: 1,
    commands: {
      gloopup: ["GloopUpgrade", 1, 1],
      gloop_wear: ["GloopGotoBattle", 1],
      wingreplace: ["WingReplace", 111501, 19010001, 0],
      wingunwear: ["WingUnwear", 111501],
      ads: ["ADSGetReward", asNumber, always(0)],
      research_center_open: ["ResearchCenterOpen"],
    },
  },
  {
    valuesFrom: 1,
    log: "message",
    commands: { wingwear: ["WingWear", 111501, 19010001] },
  },
  {
    hasNoCallback: true,
    commands: {
      remains_find: ["RemainsFindNew"],
      remains_wear: ["ReaminsWear", 810010001],
      remains_upgrade: ["RemainsUpgrade", 810010001],
      exchange: ["ExchangeItem", 1, 1],
      domain_revolt: ["DomainRevolt"],
      testworldboss: ["TestWorldBossFight", 13211.7, 19010001],
      testworldrank: ["TestGetWorldBossRank", 1],
      testsetbossid: ["TestSetBossId", 1],
    },
  },
  {
    hasNoCallback: true,
    valuesFrom: 1,
    commands: {
      test_section: ["SectionSyncProgress", 220101011, 1],
      equip_wear: ["EquipWear", 0, 1],
      skill_wear: ["SkillWear", 0, 1],
      partner_wear: ["PartnerWear", 0, 1],
      equip_upgrade: ["EquipUpgrade", 0],
      skill_upgrade: ["SkillUpgrade", 0],
      partner_upgrade: ["PartnerUpgrade", 0],
      dungeon_enter: ["DungeonEnter", 1],
      dungeon_finish: ["DungeonFinish", 1, 1],
      arena_info: ["ArenaRankInfo", 0],
      arena_refresh: ["ArenaRefreshList"],
      testsaveboss: ["TestSaveDb"],
      newvip_daily: ["NewVipGetDailyReward"],
      newvip_exp: ["NewVipGetExp"],
      newvip_gift: ["NewVipGetReward", always(0)],
      adv_send: ["TestGetWorldBossRank"],
      adv_group: ["TestWorldBossFight"],
      baokudraw: ["BaoKuDraw", asNumber],
      rolequestionnaire: ["RoleQuestionnaire", always("111"), always("111"), always("111")],
    },
  },
];
