import type { Color } from "#engine/color";

/** How a fight property is displayed. */
export interface FightPropDisplay {
  /** Position in sorted lists of properties. Properties without an entry count as 999. */
  index: number;
  /** Icon in the folder `FightPropIcon`. */
  res?: string;
  /** Whether players can raise the property with coins. */
  show?: boolean;
  /** Whether the property is listed on the card of a player. */
  showInRoleView?: boolean;
  /** Whether the property's value is a fraction, shown as a percentage. */
  percent?: boolean;
  name: string;
  simpleName?: string;
}

/** Fight properties, in the order in which the player's properties are listed. */
const FightBaseProp: Record<string, FightPropDisplay> = {
  AttackProp: { index: 0, res: "attack", show: true, showInRoleView: true, name: "i18n_17" },
  HpProp: { index: 1, res: "hp", show: true, showInRoleView: true, name: "i18n_120" },
  RecoverProp: { index: 2, res: "hp_recovery", show: true, showInRoleView: true, name: "i18n_1039" },
  AttackSpeedProp: { index: 3, res: "attack_speed", show: true, showInRoleView: true, name: "i18n_372" },
  CritProp: {
    index: 4,
    res: "crit_change",
    show: true,
    showInRoleView: true,
    percent: true,
    name: "i18n_1040",
  },
  CritDmgProp: {
    index: 5,
    res: "crit_damage",
    show: true,
    showInRoleView: true,
    percent: true,
    name: "i18n_1041",
  },
  DoubleShotsProp: {
    index: 6,
    res: "double_shot",
    show: true,
    showInRoleView: true,
    percent: true,
    name: "i18n_1042",
  },
  TripleShotsProp: {
    index: 7,
    res: "triple_shot",
    show: true,
    showInRoleView: true,
    percent: true,
    name: "i18n_1043",
  },
  MultiShotsProp: { index: 8, res: "multi_shot", showInRoleView: true, percent: true, name: "i18n_1044" },
  CoinAdditionProp: {
    index: 9,
    res: "coin_addition",
    showInRoleView: true,
    percent: true,
    name: "i18n_1045",
  },
  MissProp: { index: 10, res: "miss", showInRoleView: true, percent: true, name: "i18n_1046" },
  BossDmgProp: { index: 12, res: "boss_dmg", showInRoleView: true, percent: true, name: "i18n_1047" },
  MoveSpeedProp: { index: 13, res: "move_speed", showInRoleView: true, name: "i18n_1048" },
  SkillCDProp: { index: 14, res: "skill_cd", showInRoleView: true, percent: true, name: "i18n_1049" },
  PartnerAtkSpeedProp: {
    index: 15,
    res: "partner_atk_speed",
    showInRoleView: true,
    percent: true,
    name: "i18n_1050",
  },
  ExpendRewardProp: {
    index: 16,
    res: "expend_reward",
    showInRoleView: true,
    percent: true,
    name: "i18n_1051",
  },
  GloopExpAdditionProp: { index: 17, res: "exp_addition", percent: true, name: "i18n_1052" },
  FightTimeProp: { index: 18, res: "fight_time", name: "i18n_1053" },
  PartnerDmgProp: {
    index: 19,
    res: "attack",
    showInRoleView: true,
    percent: true,
    name: "i18n_1054",
    simpleName: "i18n_10331",
  },
  SkillDmgProp: {
    index: 20,
    res: "skill_dmg",
    showInRoleView: true,
    percent: true,
    name: "i18n_1055",
    simpleName: "i18n_10330",
  },
  BaseAttackProp: { index: 21, res: "base_attack", showInRoleView: true, percent: true, name: "i18n_1056" },
  CritExtProp: { index: 22, res: "crit_damage", percent: true, name: "i18n_1057" },
  AttackRangeProp: { index: 23, res: "attack_range", showInRoleView: true, percent: true, name: "i18n_1058" },
  NormalDmgProp: { index: 24, res: "normal_dmg", showInRoleView: true, percent: true, name: "i18n_1059" },
  LuckyCritProp: { index: 25, res: "normal_dmg", showInRoleView: true, percent: true, name: "i18n_1060" },
  BackDmgProp: { index: 26, res: "normal_dmg", showInRoleView: true, percent: true, name: "i18n_1061" },
  GloopSkillCDProp: {
    index: 27,
    res: "skill_cd",
    showInRoleView: true,
    percent: true,
    name: "i18n_1062",
    simpleName: "i18n_10332",
  },
  AntiCritProp: { index: 28, res: "normal_dmg", showInRoleView: true, percent: true, name: "i18n_1063" },
  HitRateProp: { index: 29, res: "skill_cd", showInRoleView: true, percent: true, name: "i18n_1064" },
  AbsorbHpProp: { index: 30, res: "skill_cd", showInRoleView: true, percent: true, name: "i18n_1065" },
  IncreasedDmgPVPProp: { index: 31, res: "skill_cd", showInRoleView: true, percent: true, name: "i18n_1066" },
  DecreasedDmgPVPProp: { index: 32, res: "skill_cd", showInRoleView: true, percent: true, name: "i18n_1067" },
  IncreasedDmgPVEProp: { index: 33, res: "skill_cd", showInRoleView: true, percent: true, name: "i18n_1068" },
  DecreasedDmgPVEProp: { index: 34, res: "skill_cd", showInRoleView: true, percent: true, name: "i18n_1069" },
  FinalIncreasedDmgProp: {
    index: 35,
    res: "skill_cd",
    showInRoleView: true,
    percent: true,
    name: "i18n_11815",
  },
  FinalDecreasedDmgProp: {
    index: 36,
    res: "skill_cd",
    showInRoleView: true,
    percent: true,
    name: "i18n_11816",
  },
  ParryProp: { index: 37, res: "skill_cd", showInRoleView: true, percent: true, name: "i18n_11856" },
  AccuracyProp: { index: 38, showInRoleView: true, percent: true, name: "i18n_12257" },
  AdvancedBaseAttackProp: { index: 39, percent: true, name: "i18n_12736" },
  BagSkillDmgProp: { index: 40, percent: true, name: "i18n_12737" },
  PartnerNormalDmgProp: { index: 41, percent: true, name: "i18n_12738" },
  DmgHandlerProp: { index: 42, percent: true, name: "i18n_12739" },
  GloopSkillDmgInProp: { index: 43, percent: true, name: "i18n_12740" },
  GloopSkillDmgDeProp: { index: 44, percent: true, name: "i18n_12741" },
  AntiAbsorbHpProp: { index: 45, percent: true, name: "i18n_12742" },
  AntiBackDmgProp: { index: 46, percent: true, name: "i18n_12743" },
  AntiLuckyCritProp: { index: 47, percent: true, name: "i18n_12744" },
  AntiStunProp: { index: 48, percent: true, name: "i18n_12745" },
  AntiFlyProp: { index: 49, percent: true, name: "i18n_12746" },
  AntiFrozenProp: { index: 50, percent: true, name: "i18n_12747" },
  AntiBlindingProp: { index: 51, percent: true, name: "i18n_12748" },
  AntiSilenceProp: { index: 52, percent: true, name: "i18n_12749" },
  AntiAllStateTypeProp: { index: 53, percent: true, name: "i18n_12750" },
  StunDurantionProp: { index: 54, percent: true, name: "i18n_12751" },
  FlyDurationProp: { index: 55, percent: true, name: "i18n_12752" },
  FrozenDurationProp: { index: 56, percent: true, name: "i18n_12753" },
  BlindingDurationProp: { index: 57, percent: true, name: "i18n_12754" },
  SilenceDurationProp: { index: 58, percent: true, name: "i18n_12755" },
  AllStateTypeDurationProp: { index: 59, percent: true, name: "i18n_12756" },
  FreeCallProp: { index: 60, res: "skill_cd", name: "i18n_13193" },
  HangUpTimeProp: { index: 61, res: "skill_cd", name: "i18n_13190" },
  FinalIncreasedDmgProp_FinalDecreasedDmgProp: {
    index: 100,
    res: "increased_dmg_decreased_dmg",
    name: "i18n_13084",
  },
  AutoSignProp: { index: 1000, name: "i18n_13191" },
  BossStageTimeProp: { index: 1001, name: "i18n_13196" },
  CopyQuickPassProp: { index: 1002, name: "i18n_13192" },
  GoldStageTimeProp: { index: 1003, name: "i18n_13197" },
  VillageStageTimeProp: { index: 1004, name: "i18n_13198" },
  LampStageTimeProp: { index: 1005, name: "i18n_13199" },
  MountStageTimeProp: { index: 1006, name: "i18n_13200" },
  PickaxeLimit: { index: 1007, name: "i18n_13195" },
  AFKRewardTime: { index: 1008, name: "i18n_13201" },
  AFKRewardadd: { index: 1009, name: "i18n_13202" },
  GuildBossStageskip: { index: 1010, name: "i18n_13207" },
  RecoverAddonProp: { index: 60, percent: true, name: "" },
};

function createQuality(name: string, color: Color) {
  return { name, color, Color: color };
}

/** Paths, colors and names that many screens need to show items, qualities and properties. */
export const GameDataConst = {
  ItemPath: "images/item/",
  FightPropIcon: "images/hall/upgrade/",
  /** Path prefix, followed by the quality. */
  RoleQualityPath: "images/item/quality_",
  ItemQualityPath: "images/item/quality_",
  /** Path prefix, followed by the item's ID. */
  ItemIconPath: "images/item/item_",
  SkillIconPath: "images/skill/",
  ItemBlinkPath: "images/item/item_blink_",
  /** Path prefix, followed by the level. */
  SkillLevelPath: "images/item/skill_level_",
  FashionPath: "images/hall/role/fashion/",
  RoleRacePath: "images/hall/role/race/",
  RoleStarPath: "images/star/star_",
  /** Path prefix, followed by the division. */
  DivisionBgPath: "images/division/division_",
  DivisionLvPath: "images/division/lv_",

  ItemPurpleQuality: 4,
  ItemOrangeQuality: 5,
  ItemMinQuality: 1,
  ItemMaxQuality: 7,
  QualityColor: {
    1: createQuality("i18n_100", "#f7f7f7"),
    2: createQuality("i18n_518", "#b2df6d"),
    3: createQuality("i18n_537", "#28c8ff"),
    4: createQuality("i18n_538", "#f02fff"),
    5: createQuality("i18n_539", "#ffc148"),
    6: createQuality("i18n_540", "#55eec2"),
    7: createQuality("i18n_541", "#ff4040"),
    8: createQuality("i18n_13589", "#fee5ff"),
  } as Record<number, ReturnType<typeof createQuality>>,

  glowColor: {
    ui_gg_chuanzhang: "#64D1F3",
    ui_gg_chuanshuosanjiantao: "#ECB85B",
    ui_gg_emozhiyan: "#ECB85B",
    ui_gg_putonglibao: "#67F18E",
    ui_zidongzhufu_libao_ani: "#64D1F3",
    UI_quguanggao_ani: "#ECB85B",
    ui_zidongzhufu_libao_ani_2: "#ECB85B",
    // Colors of the glow, without a "#".
    glow_color_yellow58: "ffce58",
    glow_color_red5e: "ff705e",
    glow_color_blueff: "6cd5ff",
  },

  /** Name of each star's color, by the star's number. */
  RoleStarConfig: {
    1: "i18n_1032",
    2: "i18n_1033",
    3: "i18n_1034",
    4: "i18n_1035",
    5: "i18n_1036",
    6: "i18n_1037",
    7: "i18n_1038",
  } as Record<number, string>,

  FightBaseProp,
  DecrementProp: ["BaseAttackProp", "PartnerDmgProp", "SkillDmgProp", "BossDmgProp"],
};
