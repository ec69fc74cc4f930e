/** How the reward of an ad placement is earned: NONE immediately, the others with a video or a share. */
export enum REWARDTYPE {
  NONE = 0,
  VIDEO = 1,
  SHARE = 2,
  SHARE_GROUP = 3,
  SHARE_FRIEND = 4,
}

/** Ad placements. */
export enum FUNCID {
  /** Mine pickaxe. */
  MINE_MATTOCK = 1,
  /** Mine electric drill. */
  MINE_ELECTRODRILL = 2,
  /** Dynamite for the mine. */
  MINE_BOMB = 3,
  /** Extra AFK Rewards. */
  ON_HOOK_BOX = 11,
  /** Draw of weapons and armor. */
  SUMMON_EQUIP = 15,
  /** Draw of pets. */
  SUMMON_PARTNER = 16,
  /** Draw of skill books. */
  SUMMON_SKILL = 17,
  /** Gloop upgrade item. */
  ROLE_UP_ITEM = 18,
  /** Reward of a daily task. */
  DAILY_TASK = 20,
  /** Ticket for Boss Rush. */
  BOSS_ASSAULT = 101,
  /** Ticket for the Coin Cave. */
  GOLD_TICKET = 102,
  /** Ticket for the Relic Village. */
  PLUNDER_TICKET = 103,
  /** Ticket for the Lamp Trial. */
  KING_DWART_TICKET = 104,
  /** Ticket for a dungeon that the game doesn't have. */
  ASSAULT_KING = 105,
  /** Ticket for a dungeon that the game doesn't have. */
  NOVICE_ANGER_TICKET = 106,
  /** Mine research speed-up. */
  MINE_SCIENCE_QUICKEN = 107,
  /** Ticket for the Mount Trial. */
  MOUNT_TICKET = 108,
  /** Coin Blessing. */
  BLESSING_RICHES = 151,
  BLESSING_ATTACK = 152,
  /** Skill Blessing. */
  BLESSING_CHILL_DOWN = 153,
  /** Reward of a mail, for watching a video. */
  MAIL_REWARD_VEDIO = 171,
  /** Reward of a mail, for sharing the game. */
  MAIL_REWARD_SHARE = 172,
  /** Daily share in Dig for Home. */
  MINE_REGION_RANK = 175,
  /** Farm daily share. */
  TERRITORY_FARM = 177,
}

/** Notifications that a player can subscribe to. The IDs above 10000 are for mini-game platforms. */
export enum SubscribeIds {
  settle = 1,
  mining = 2,
  research = 3,
  match = 4,
  arena = 5,
  guild = 6,
  meatRob1 = 10,
  meatRob2 = 11,
  meatRob3 = 12,
  team1 = 13,
  team2 = 14,
  team3 = 15,
  meatFinish = 16,
  farm1 = 17,
  farm2 = 18,
  ttSettle = 10001,
  ttMining = 10002,
  ttResearch = 10003,
  ttguild = 10006,
  ttmeat1 = 10010,
  ttteam = 10013,
  ttmeat2 = 10016,
  ttFarm1 = 10017,
  ttFarm2 = 10018,
}

export enum ActTimeType {
  NONE = 0,
  SEVEN_DAY = 1,
  BEGIN_END = 2,
  BEGIN_DURATION_LOOP = 3,
  REGISTER = 4,
  SERVER_BEGIN_LOOP = 5,
}

export enum ActivityTimeState {
  none = 0,
  notstart = 1,
  running = 2,
  looprest = 3,
  ended = 4,
}

export enum RewardStatus {
  UnDone = 0,
  CanRecevie = 1,
  HasRecevie = 2,
}

export enum ArenaRewardEnum {
  Daily = 0,
  Weekly = 1,
}

export enum ArenaType {
  PVP1 = 1,
}

export enum CycleFuncType {
  ArenaRereshCnt = 1000,
  ArenaChallengeCnt = 1001,
}

export enum WelfaresWindowPageIdx {
  DailyDiscount = 0,
  Accumulate = 1,
  Fund = 2,
  PrivilegeCard = 3,
}

export enum PrivilegeCardType {
  none = 0,
  LifeLong = 1,
  Weekly = 2,
  Monthly = 3,
}

export enum PrivilegeCardStatus {
  none = 0,
  canBuy = 1,
  soldOut = 2,
  canTake = 3,
  hasTaken = 4,
}

export enum PvpStatisticsScene {
  pvpResult = 0,
  pvpRecord = 1,
  gvgPvpRecord = 2,
}

/** IDs of settings in `GlobalConfigData`. */
export const GlobalCfgId = {
  AD_TIEGAO: 5010,
  AD_ZHAYAO: 5011,
  AD_ZUANTOU: 5012,
  MASTERY_RESET_COST: 6001,
  GLOOP_PROMOTE_OPEN_LEVEL: 6004,
  GLOOP_SYNTHESIS: 6005,
  GUILD_TECHNO_COST: 10001,
  DROP_WEEK_OPEN: 12012,
  DROP_WEEK_MAX: 12013,
  WINGS: 12060,
  NEW_HAND_ACCUMULATE_RECHARGE: 12070,
  ACCUMULATE_RECHARGE: 12071,
  HW_COM_URL: 90002,
  COMPRESS_CHAMPION: 8000003,
} as const;

/** Types of activities, as spelled in the activity table. */
export const ActivityType = {
  MINE_REGION_RANK: "KuangShanACT",
  SEVEN_WELFARE: "sevenregister",
  CHAMPIONSHIP: "RunChampionships",
  SHARE_TASK_ACT: "ShareAct",
  CUJUACT: "cujv",
  MININGRANKACT: "MineChampionships",
  PVP: "battleArena",
  COOKIE_FACTORY: "cookie_factory",
  HERO_DRAW: "herodraw",
  DRAW_HERO_WEEK: "DrawHeroWeek",
  NEW_HAND_DRAW_HERO_WEEK: "NewHandDrawHeroWeek",
  NationalDay: "NationalDay",
  UltimateAdventurer: "ultimateAdventurer",
  DIAMOND_DRAW_WEEK: "DiamondDrawWeek",
  NEW_HAND_DIAMOND_DRAW_WEEK: "NewHandDiamondDrawWeek",
  TIANGONG: "DaNaoTianGong",
  NEW_HAND_ACCUMULATE_RECHARGE: "NewHandAccumulateRecharge",
  ACCUMULATE_RECHARGE: "AccumulateRecharge",
  SERVER_CHALLENGE: "progressChampion",
  FREE_ADS_WEEK: "FreeADsWeek",
  DBProcess: "DBProcess",
  SevenDaysLogin: "SevenDaysLogin",
  ActivityPreview: "ActivityPreview",
  DigTreasure: "Treasure",
} as const;

export const TaskType = {
  Seven: 1,
  Daily: 2,
  Main: 3,
} as const;

export const MasteryType = {
  Common: 1,
  Break: 2,
} as const;

export const GuildMasteryType = {
  Common: 1,
  Break: 2,
} as const;

export const RankId = {
  MineRegionRank: 1000,
} as const;

export const ExchangeConfigID = {
  ArenaPVP: 5,
  WorldBoss: 17,
} as const;
