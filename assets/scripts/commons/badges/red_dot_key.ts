/** Badge keys, each with its child keys. */
export interface RedDotMap {
  [key: string]: RedDotMap;
}

/**
 * All badge keys, except those that are added at runtime. A leaf is one thing to do or collect; the keys
 * above it are the buttons and tabs that lead there.
 */
// biome-ignore format: short branches fit on one line
export const RedDotConfig = {
  RedDotRoot: {
    Head: {
      HeadSetting: {
        Setting: {
          SetUpHead: { DecorateHead: {}, DecorateHeadframe: {}, DecorateTitle: {}, DecorateBubble: {} },
          SettingVip: {},
        },
        Mail: {}, Friends: { FriendsApply: {} },
      },
    },
    Personal: {
      PersonalRole: {
        Weapon: { WeaponBatter: {}, WeaponEnhance: {} }, Armor: { ArmorBatter: {}, ArmorEnhance: {} },
        Upgrade: { NewRole: {}, HandbookRole: {}, Fashion: {} }, Artifact: {},
        Wing: { JuniorWing: {}, SeniorWing: {} },
        Mount: { MountJunior: {}, MountSenior: {}, MountEquip: {} }, PersonalMastery: {},
        LineupRecomment: {},
      },
      PersonalSkill: { SkillEnhance: {}, SkillEquip: {}, SkillOneKey: {} },
      Partner: { PartnerEnhance: {}, PartnerEquip: {}, PartnerOneKey: {} },
      Remains: { RemainsFind: {}, PersonalRemainsEquip: {} },
    },
    Territory: {
      TerritoryServer: {},
      TerritoryClient: {
        TerritoryReport: {}, TerritoryTribute: {}, TerritoryBBQ: {}, Mine: { Research: {} },
      },
    },
    Homeland: {
      Guild: {
        GuildScience: {}, GuildBoss: {}, GuildDetail: { GuildSign: {}, GuildApplication: {} },
        GuildGvg: {},
      },
    },
    DailyHandbook: {
      Handbook: { HandbookEquip: {}, HandbookSkill: {}, HandbookPartner: {}, HandbookWing: {} },
      WeekBattlePass: {},
    },
    Shop: {
      Draw: { DrawEquip: {}, DrawSkill: {}, DrawPartner: {} }, FreeDiamond: {},
      Special: {
        ArtifactForge: {}, DrawRoleMain: { DrawRoleForever: {}, DrawRoleLegend: {} },
        DrawRolePrivilege: {}, DrawWing: {},
      },
      TokenCoin: { Vip: { VipDailyGift: {}, VipDailyExp: {} } },
    },
    BannerList1: {
      MineRank: {}, ShareTaskAct: {}, SevenWelfare: {}, CookieFactory: { CookieFactoryStore: {} },
      DrawHeroWeek: { DrawHeroWeekTask: {}, DrawHeroWeekStore: {} },
      CelebrationActs: {
        Bingo: {}, CeleTask: {}, CeleLuckyCard: {},
        BirthdayParty: { BirthdayPartyDaily: {}, BirthdayPartyLevel: {}, BirthdayPartyServer: {} },
      },
      DiamondDrawWeek: { DiamondDrawWeekTask: {}, DiamondDrawWeekStore: {} },
      NewHandAccumulateRecharge: {}, AccumulateRecharge: {},
      Adventurer: { AdventurerStageTask: {}, AdventurerDailyTask: {}, AdventurerFreeGift: {} },
      Token: {}, SevenDaysLogin: {}, ActivityPreview: {}, DigTreasure: {},
    },
    BannerList2: {
      RunChampionship: {}, MineChampionships: {},
      PVPArena: { PVPArenaFreeItem: {}, PVPArenaRecord: {} }, TianGong: { TianGongFirst: {} },
      ServerChallengeData: {},
    },
    Battlepass: { BattlepassReward: {}, BattlepassTask: {} },
    Welfares: { DailyDiscount: {}, AccumulateCharge: {}, PrivilegeCards: {}, Fund: {} },
    MultiIcon: { MultiCanGetAndNewTog: {} },
    Linkage86: {
      Linkage86GroupShare: {}, Linkage86GameClub: {}, Linkage86EveryShare: {}, Linkage86Collect: {},
      LinkageCardDream: {}, LinkageCardTask: {}, LinkageCommunity: {}, LinkageEaster: {},
    },
    Dungeon: { DungeonWorldBoss: {} }, Chat: { ChatPrivate: {} },
    TenThousandDraw: { TenThousandDrawTask: {}, TenThousandDrawShop: {} },
  },
} satisfies RedDotMap;

type KeysIn<Tree> = { [Key in keyof Tree]: Key | KeysIn<Tree[Key]> }[keyof Tree];

const getKeys = (tree: RedDotMap): string[] =>
  Object.entries(tree).flatMap(([key, children]) => [key, ...getKeys(children)]);

const { Remains, RemainsFind, ...otherKeys } = Object.fromEntries(
  getKeys(RedDotConfig).map((key) => [key, key]),
) as { [Key in KeysIn<typeof RedDotConfig>]: Key };

/** Badge keys by name. Two names differ from their keys. */
export const RedDotKey = { ...otherKeys, PersonalRemains: Remains, PersonalRemainsFind: RemainsFind };
