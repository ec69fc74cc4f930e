const DungeonTypeBossRush = 2;
const DungeonTypeCoin = 3;
const DungeonTypeRemains = 4;
const DungeonTypeLamp = 5;
const WestJourney = 13;
const WorldBossType = 15;
const MountType = 16;

const DungeonTypeBossRushId = 1001;
const DungeonTypeCoinId = 1002;
const DungeonTypeRemainsId = 1003;
const DungeonTypeLampId = 1004;
/** The world boss counts as a dungeon whose ID equals its fight type. */
const WorldBossId = WorldBossType;

type ByDungeon<Value> = Readonly<Record<number, Value | undefined>>;

/** Constants that fights, records, data managers and screens share with the server and the data tables. */
export const AppConst = {
  // Fight types. The same number identifies the line-up for the fight, and is in the column `Type` of the
  // stages.
  MainFieldType: 1,
  DungeonTypeBossRush,
  DungeonTypeCoin,
  DungeonTypeRemains,
  DungeonTypeLamp,
  TournamentType: 6,
  GuildBossType: 7,
  ArenaPVPType: 8,
  DomainFight: 9,
  DomainBBQSmall: 10,
  DomainBBQMiddle: 11,
  DomainBBQBig: 12,
  WestJourney,
  GuildGVGType: 14,
  WorldBossType,
  MountType,
  FriendPracticeType: 17,
  FarmStealType: 18,

  WestJourneyId: WestJourney,
  WorldBossId,
  DungeonMountId: MountType,

  DungeonTypeBossRushId,
  DungeonTypeCoinId,
  DungeonTypeRemainsId,
  DungeonTypeLampId,

  /** Fight type by dungeon ID. */
  DungeonTypes: {
    [DungeonTypeBossRushId]: DungeonTypeBossRush,
    [DungeonTypeCoinId]: DungeonTypeCoin,
    [DungeonTypeRemainsId]: DungeonTypeRemains,
    [DungeonTypeLampId]: DungeonTypeLamp,
    [WorldBossId]: WorldBossType,
  } as ByDungeon<number>,

  // Columns in the table of dungeon levels, by dungeon ID: attack and health of the enemies, and the reward.
  ZonesAttPowerAttackMap: {
    [DungeonTypeBossRushId]: "BossATKPower",
    [DungeonTypeCoinId]: "GoldATKPower",
    [DungeonTypeRemainsId]: "VillageATKPower",
    [DungeonTypeLampId]: "LampATKPower",
    [WorldBossId]: "WorldBossATKPower",
  } as ByDungeon<string>,
  ZonesAttPowerHpMap: {
    [DungeonTypeBossRushId]: "BossHPPower",
    [DungeonTypeCoinId]: "GoldHPPower",
    [DungeonTypeRemainsId]: "VillageHPPower",
    [DungeonTypeLampId]: "LampHPPower",
    [WorldBossId]: "WorldBossHPPower",
  } as ByDungeon<string>,
  ZonesRewardMap: {
    [DungeonTypeBossRushId]: "BossReward",
    [DungeonTypeCoinId]: "GoldReward",
    [DungeonTypeRemainsId]: "VillageReward",
    [DungeonTypeLampId]: "LampReward",
  } as ByDungeon<string>,

  /** Sides of a fight. */
  CorpType: { Self: 1, Opposite: 2 },
  EndReason: { Win: 1, Lose: 2, Break: 3 },
  MonsterType: { Small: 1, Elite: 2, Boss: 3, Buildings: 4 },
  /** Kinds of talent tree. */
  MasteryType: { Common: 1, Break: 2 },
  /** Task pools of the battle pass. */
  BPTaskPoolID: { DayTask: 12, WeekTask: 13 },
  TaskType: {
    Seven: 1,
    Daily: 2,
    Main: 3,
    SevenWelfare: 4,
    ShareTaskAct: 5,
    DrawHeroWeek: 7,
    DiamondDrawWeek: 8,
    CelebrationTask: 9,
    LinkageCardWeek: 10,
    LinkageCardAch: [11, 12, 13, 14, 15],
    LinkageCardTask: 16,
    NewHandDrawHeroWeek: 23,
    NewHandDiamondDrawWeek: 24,
    TenThousandDraw: 27,
    DailyWeekTask: 28,
  },

  // First two digits of a unit's ID, by the kind of unit.
  ProtagonistStartId: 19,
  MonsterStartId: 21,
  PartnerStartId: 22,

  // IDs of the skills that are normal attacks.
  PlayerNormalAttckId: 910001001,
  ParternNormalAttckId: 912001001,
  ActorNormalAttckId: 910002001,

  /** The gloop that helps the player in the Heavenly Palace. */
  SpecialAssistanceGloopId: 19010013,
  SpecialAssistanceGloopIdLevel: 50,
  SpecialAssistanceGloopIdStar: 1,

  /** A star requirement that no gloop can meet, so that something stays locked. */
  InfiniteStar: 999,

  /** A lucky critical hit multiplies the damage by this factor and by `LuckyCritDmgProp`. */
  LuckyCritMul: 4,
  /** Share of the damage that remains after a parry. */
  ParryFactor: 0.5,

  /**
   * Number of areas into which the bonuses for a fight property are grouped. Bonuses in the same area are
   * added up before they apply.
   */
  MultiAreaSize: 25,
  SpecialMultiArea: { GloopBattle: 18 },
  /**
   * Properties that bonuses multiply: 0.5 is 50% more. Bonuses are added to all other properties, except for
   * `SkillCDProp`, which they reduce by a share.
   */
  MultiplyProp: ["AttackProp", "HpProp", "RecoverProp"] as readonly string[],
} as const;

/**
 * Maximum number of fights that a client keeps until the server has confirmed them. The server accepts this
 * many in one go.
 */
export const MAX_KEPT_FIGHTS = 20;
