import { getGlobalSetting } from "#scripts/client_core/modules/game_tables";
import { BgSkinConfig } from "#scripts/global/widgets/bg_skins";

/** Types of fights with several rounds. */
export const MultipleRoundsFight = [13];

/** Row of `GlobalConfigData` with the maximum length of names in lists. */
const NAME_LENGTH_ROW_ID = 8000014;
let maxNameLength = 0;

/** Constants for the whole game. The `KEY_` members and similar ones are keys of the device's storage. */
export const Const = {
  KEY_WX_WEEK_RANK_LIST: "key_wx_week_rank_list",
  KEY_WX_WEEK_LAST_RANK_LIST: "key_wx_week_last_rank_list",
  KEY_FIGHTING_SPEED: "KEY_FIGHTING_SPEED_2.5",
  KEY_HERO_LONG_LEVEL: "KEY_HERO_LONG",
  KEY_MUSIC_VOLUME: "KEY_MUSIC_VOLUME",
  KEY_EFFECT_VOLUME: "KEY_EFFECT_VOLUME",
  KEY_LOCATION_STATE: "KEY_LOCATION_STATE",
  KEY_VIP_SIGN_STATE: "KEY_VIP_SIGN_STATE",
  KEY_RECOMMEND_STATE: "KEY_RECOMMEND_STATE",
  KEY_PLOT_STORY_CHAPTER: "KEY_PLOT_STORY_CHAPTER",
  KEY_USER_RANK_BEFORE: "KEY_USER_RANK_BEFORE",
  KEY_USER_RANK_NEW_HERO: "KEY_USER_RANK_NEW_HERO",
  KEY_USER_NEW_HERO_DEVELOP: "KEY_USER_NEW_HERO_DEVELOP",
  KEY_USER_TOWER_BEFORE: "KEY_USER_TOWER_BEFORE",
  KEY_USER_RANK_STORY: "KEY_USER_RANK_STORY",
  KEY_MW_LOCK: "KEY_MW_LOCK",
  KEY_MW_LEVEL: "KEY_MW_LEVEL",
  KEY_USER_PVP_RANK_BEFORE: "KEY_USER_PVP_RANK_BEFORE",
  KEY_USER_TRIAL_PVP_RANK_BEFORE: "KEY_USER_TRIAL_PVP_RANK_BEFORE",
  KEY_JUMPOVER_FIGHT: "KEY_JUMPOVER_FIGHT",
  KEY_HERO_UP_LEVEL: "KEY_HERO_UP_LEVEL",
  KEY_STRENGTH_LIMIT_SUB_STRENGTH: "KEY_STRENGTH_LIMIT_SUB_STRENGTH",
  KEY_STRENGTH_LIMIT_SUB_SHOUYI: "KEY_STRENGTH_LIMIT_SUB_SHOUYI",
  KEY_STRENGTH_LIMIT_REWARD_SHOUYI: "KEY_STRENGTH_LIMIT_REWARD_SHOUYI",
  KEY_STRENGTH_LIMIT_SUB_SEVEN: "KEY_STRENGTH_LIMIT_SUB_SEVEN",
  KEY_ROLE_TOWER_LEVEL: "KEY_ROLE_TOWER_LEVEL",
  KEY_OPEN_DEBUG: "KEY_OPEN_DEBUG",
  POP_RESULT_FAIL_TIME: "POP_RESULT_FAIL_TIME",
  KEY_LINK_SKIN: "KEY_LINK_SKIN",
  KEY_VIBRATE_STATE: "KEY_VIBRATE_STATE",
  LINKAGE_GAME_CLUB: "LINKAGE_GAME_CLUB",

  SCENE_NAME: {
    LOGIN: "login_scene",
    HALL: "hall_scene" as const,
    FIGHTING: "fighting_scene",
    LOADING: "loading_scene",
    LEGION: "legion_scene",
  },

  /** Tabs of the hall's bottom bar. The first is the roster. */
  BOTTOM_TOGGLE: { PERSONAL: 0, TERRITORY_MINE: 1, DUNGEON: 2, GUILD: 3, SHOP: 4 },

  ItemsPath: "images/item/",
  ProductIcon: "images/hall/shop/product/",
  DecoratePath: "images/hall/decorate/",
  WingPath: "images/hall/wing/",
  BoxPath: "images/hall/activity/championship/",
  ShareIcon: "images/hall/share/",
  Resources_Image_CDN_Path: "images/cdn/",
  BgSkinPath: "images/fighting_bg/",
  DungeonPath: "images/hall/dungeon/",
  HelpIconPath: "images/hall/help/",
  RemainsPath: "images/hall/remains/",
  /** Path prefix, followed by the ID of the research. */
  ResearchIconPath: "images/research/research_",

  localStorageKey: { DungeonSelectedLv: "DungeonSelectedLv" },

  ITEMS: {
    /** Gem. */
    item_11011001: 11011001,
    /** Coin. */
    item_11011002: 11011002,
    /** Bought with real money, and accepted in place of it. */
    TokenCoin: 11011007,
    /** Currency for relics. */
    item_11013001: 11013001,
    /** Experience crystal: raises a gloop's level. */
    ExpCrystal: 11012001,
    /** Crown: takes a gloop past its level limit. */
    Wangguan: 11012002,
    DrawCard: 11014001,
    item_11022006: 11022006,
    item_11022011: 11022011,
    MountUpgrade: 11016001,
    MountBreak: 11016002,
    Cookie: 11021011,
    /** Currency for the common talent tree. */
    SP: 11022001,
    /** Currency for the second talent tree. */
    PP: 11022002,
    /** Guild coin. */
    item_11022004: 11022004,
    /** One attempt at the guild boss. */
    GuildBossConsume: 11022005,
    /** Currency of the farm shop. */
    item_11022037: 11022037,
    GvgRevivalPill: 11023001,
    /** Owners of this item needn't watch ads. */
    FREE_AD: 11090001,
    AUTO_BLESSING: 11090002,
  },

  /**
   * Paths of music and sounds. A numeric key is the ID of a fight: a dungeon's ID, or 1 for the main line. A
   * fight without an entry keeps the current music.
   */
  Music: {
    Loding: "sounds/music/loading.mp3",
    Hall: "sounds/music/hall.mp3",
    Fight: "sounds/music/fight.mp3",
    Fight_Random: [
      "sounds/music/battle_01.ogg",
      "sounds/music/battle_02.ogg",
      "sounds/music/battle_03.ogg",
      "sounds/music/battle_04.ogg",
    ],
    1: "sounds/bg_music",
    1001: "sounds/dungeon_boss",
    1002: "sounds/dungeon_coin",
    1004: "sounds/dungeon_coin",
    Complete: "sounds/research_complete",
    Intensify: "sounds/intensify",
    FpUp: "sounds/fp_up",
  } as MusicPaths,

  BgSkinConfig,

  /** Names of the pet types: bat, chicken, fish, bird, mouse, snail, spike ball, mushroom, dragon. */
  PartnerType: {
    1: "i18n_710",
    2: "i18n_711",
    3: "i18n_712",
    4: "i18n_713",
    5: "i18n_714",
    6: "i18n_715",
    7: "i18n_716",
    8: "i18n_717",
    9: "i18n_718",
  } as Record<number, string>,

  /** Names of the relic types: cutlery, bottle, statue, carpet, necklace, mask, books. */
  RemainsType: {
    1: "i18n_719",
    2: "i18n_720",
    3: "i18n_721",
    4: "i18n_722",
    5: "i18n_723",
    6: "i18n_724",
    7: "i18n_725",
  } as Record<number, string>,

  EquipType: {
    weapon: { type: 1, name: "i18n_726" },
    armor: { type: 2, name: "i18n_727" },
  },

  /** Maximum length of names in lists; longer ones are cut. Only correct once the tables have loaded. */
  get NameLimitLength(): number {
    maxNameLength ||= Number(getGlobalSetting(NAME_LENGTH_ROW_ID)) || 0;
    return maxNameLength || 5;
  },
};

interface MusicPaths {
  Loding: string;
  Hall: string;
  Fight: string;
  Fight_Random: string[];
  Complete: string;
  Intensify: string;
  FpUp: string;
  [fightType: number]: string | undefined;
}
