/** Columns as "Table.Column", separated by spaces. */
type Columns = string;

export interface Reference {
  description: string;
  /** Columns that contain all valid IDs. */
  definedIn: Columns;
  /** Finds the IDs within a cell. */
  pattern: RegExp;
  /** Columns that use the IDs. "Table.*" stands for all cells of a table, "*" for those of all tables. */
  usedIn: Columns;
}

const NUMBER_PATTERN = /(?<![\d.-])[1-9]\d*(?![\d.])/g;
const WORD_PATTERN = /[A-Za-z]\w*/g;

export const references: Reference[] = [
  // IDs that can be recognized by their format, even next to other values in a cell.
  {
    description: "item",
    definedIn:
      "ItemConfigData.ID BoxConfigData.ID WingsAttributeConfigData.WingsGroupId ArtifactAwakeConfigData.ID",
    // Round numbers aren't items, but the health of late bosses.
    pattern: /(?<![\d.])(?!\d{3}00000)1[12]\d{6}(?![\d.])/g,
    usedIn: "*",
  },
  {
    description: "product",
    definedIn: "ProductsConfigData.productId",
    pattern: /H5_P20551_\w+/g,
    usedIn: "*",
  },
  {
    description: "gloop",
    definedIn: "GloopHandBookData.ID",
    pattern: /(?<![\d.])1901\d{4}(?![\d.])/g,
    usedIn: "*",
  },
  {
    description: "stage",
    definedIn: "FieldStateConfigData.ID",
    pattern: /(?<=(?:MainFieldState:|"field_state","id":))\d+/g,
    usedIn: "*",
  },
  {
    description: "stage",
    definedIn: "FieldStateConfigData.ID",
    pattern: /(?<![\d.])22\d{7}(?![\d.])/g,
    usedIn:
      "StoreConfigData.condition TimeLimitConfigData.condition TaskConfigData.argument_1 GlobalConfigData.Value",
  },
  {
    description: "task",
    definedIn: "TaskConfigData.ID",
    pattern: /(?<![\d.])510\d{5}(?![\d.])/g,
    usedIn: "GuideConfigData.* UnlockSystemData.UnlockCondition StoreConfigData.popcondition",
  },

  // Fights.
  {
    description: "stage",
    definedIn: "FieldStateConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn:
      "FieldStateConfigData.BossFieldID FieldStateConfigData.ParentID FieldStateConfigData.NextID FieldStateConfigData.IncomeId WorldBossOrganizeConfigData.LevelID GuildBossConfigData.SceneId DungeonMountConfigData.MountStartID DungeonMountConfigData.MountEndID WestJourneyRewardsConfigData.DNTGStartID WestJourneyRewardsConfigData.DNTGEndID ProgressChampionSegmentConfigData.RobotFirstStage",
  },
  {
    description: "unit",
    definedIn: "UnitDataConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "FieldStateConfigData.UnitIDs PartnerConfigData.UnitID NpcAttributeData.ID GloopHandBookData.ID",
  },
  {
    description: "monster strength",
    definedIn: "NpcAttributeData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "FieldStateConfigData.UnitIDs",
  },
  {
    description: "skill",
    definedIn: "SkillDataConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn:
      "UnitDataConfigData.Skills FieldStateConfigData.ZoneSkills WingsAttributeConfigData.SkillID_1 WingsAttributeConfigData.SkillID_2 WingsAttributeConfigData.SkillID_3 SeniorWingConfigData.Skill SeniorMountConfigData.Skill GloopHandBookData.selfInitSkill GloopHandBookData.selfSkill GloopHandBookData.selfSkillPVP",
  },
  {
    description: "skill",
    definedIn: "SkillDataConfigData.ID",
    pattern: /(?<=(?:DoSkillAction|RegEventHandler),)\d+/g,
    usedIn: "SkillDataConfigData.* StateDataConfigData.*",
  },
  {
    description: "skill group",
    definedIn: "SkillDataConfigData.GroupID",
    pattern: NUMBER_PATTERN,
    usedIn:
      "SkillConfigData.GroupID RemainsConfigData.SkillGroupID ArtifactConfigData.BattleSkillIIds GloopHandBookData.selfbreakSkillID GloopHandBookData.selfpassiveSkillID GloopHandBookData.selfextraSkillID GloopHandBookData.selfbreakSkillIDPVP GloopHandBookData.selfpassiveSkillIDPVP GloopHandBookData.selfextraSkillIDPVP",
  },
  {
    description: "state",
    definedIn: "StateDataConfigData.ID",
    pattern: /(?<=AddState,-?\d+,)\d+/g,
    usedIn: "SkillDataConfigData.* StateDataConfigData.*",
  },
  {
    description: "figure",
    definedIn: "RoleSkinData.roleId",
    pattern: NUMBER_PATTERN,
    usedIn: "UnitDataConfigData.SkinID SkillSkinData.callRoleId",
  },
  {
    description: "skeleton",
    definedIn: "RoleSpineData.spineId",
    pattern: NUMBER_PATTERN,
    usedIn: "RoleSkinData.spineId",
  },
  {
    description: "skill skin",
    definedIn: "SkillSkinData.skillId",
    pattern: WORD_PATTERN,
    usedIn:
      "SkillDataConfigData.SkinId StateDataConfigData.SkinId RemainsConfigData.SkillSkinId UnitDataConfigData.AttackSkinId SkillSkinData.addSkillSkin",
  },
  {
    description: "effect",
    definedIn: "EffectSkinData.effectId",
    pattern: WORD_PATTERN,
    usedIn: "SkillSkinData.effectId SkillSkinData.hitEffId RoleSkinData.beHitEffectId",
  },
  {
    description: "projectile",
    definedIn: "EffectActionData.actionId",
    pattern: WORD_PATTERN,
    usedIn: "SkillSkinData.actionId",
  },

  // Events, mails and locks.
  {
    description: "task pool",
    definedIn: "TaskPoolConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn:
      "TaskConfigData.poolId UltimateAdventurerConfigData.DayTaskGroup UltimateAdventurerStageConfigData.TargetGroup",
  },
  {
    description: "event",
    definedIn: "ActivityConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn:
      "ActivitySubConfigData.RelatedActID ActivityStoreConfigData.actID ExchangeStoreConfigData.actId ExchangeItemsConfigData.actId TaskConfigData.actId SevenTaskConfigData.actId",
  },
  {
    description: "event part",
    definedIn: "ActivitySubConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn:
      "ExchangeStoreConfigData.actChildId ExchangeItemsConfigData.subActId TaskConfigData.actChildId GoodLuckConfigData.subActId GoodLuckOrderConfigData.subActId",
  },
  {
    description: "exchange item",
    definedIn: "ExchangeGoodsConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ExchangeStoreConfigData.goodsID",
  },
  {
    description: "store",
    definedIn: "StoreConfigData.storeID",
    pattern: NUMBER_PATTERN,
    usedIn: "ActivitySubConfigData.storeID Draw10000TimeData.storeID",
  },
  {
    description: "store",
    definedIn: "StoreConfigData.storeID",
    pattern: /(?<="stores","field1":"[\d,]*)\d+/g,
    usedIn: "ActivityVariableConfigData.*",
  },
  {
    description: "treasure",
    definedIn: "TreasureConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "TreasurePassRewardConfigData.TreasureID",
  },
  {
    description: "event stage",
    definedIn: "UltimateAdventurerStageConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "UltimateAdventurerConfigData.StageGroup",
  },
  {
    description: "mail",
    definedIn: "MailConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ProgressChampionConfigData.MailID",
  },
  {
    description: "mail",
    definedIn: "MailConfigData.ID",
    pattern: /(?<=Mail)\d+/g,
    usedIn: "UnlockSystemData.TargetType",
  },
  {
    description: "mail",
    definedIn: "MailConfigData.ID",
    pattern: /(?<="RankMail",.*"field2":)\d+/g,
    usedIn: "ActivityVariableConfigData.*",
  },
  {
    description: "help text",
    definedIn: "HelpConfigData.name",
    pattern: WORD_PATTERN,
    usedIn: "ActivityConfigData.HelpName HeroDrawData.help",
  },
  {
    description: "unlock rule",
    definedIn: "UnlockSystemData.TargetType",
    pattern: WORD_PATTERN,
    usedIn: "ChatNoticeConfigData.unlock ActivityPreviewConfigData.TargetType",
  },
  {
    description: "unlock rule",
    definedIn: "UnlockSystemData.TargetType",
    pattern: /(?<="targetType":")[^"]+/g,
    usedIn: "GuideConfigData.*",
  },

  // Leagues and robots.
  {
    description: "league",
    definedIn: "ArenaGroupData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ArenaRewardData.rankLevel",
  },
  {
    description: "league",
    definedIn: "ChampionSegmentConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ChampionRewardsConfigData.DanId ChampionEnemyConfigData.DanId",
  },
  {
    description: "league",
    definedIn: "ProgressChampionSegmentConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ProgressChampionRewardsConfigData.DanId ProgressChampionSegmentConfigData.Dans",
  },
  {
    description: "league",
    definedIn: "MineFightDanConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "MineFightRewardsConfigData.DanId MineFightDanConfigData.Dans",
  },
  {
    description: "robot",
    definedIn: "RobotInfoConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ChampionEnemyConfigData.RobotId",
  },

  // What players collect and upgrade.
  {
    description: "box reward",
    definedIn: "BoxRewardConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "BoxConfigData.rewards",
  },
  {
    description: "next gear",
    definedIn: "EquipmentConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "EquipmentConfigData.NextId",
  },
  {
    description: "next pet",
    definedIn: "PartnerConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "PartnerConfigData.NextId",
  },
  {
    description: "next book",
    definedIn: "SkillConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "SkillConfigData.NextId",
  },
  {
    description: "ring",
    definedIn: "ArtifactConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ArtifactConfigData.NextId ArtifactAwakeConfigData.OriginId",
  },
  {
    description: "awakened ring",
    definedIn: "ArtifactAwakeConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ArtifactAwakeConfigData.NextId",
  },
  {
    description: "attribute pool",
    definedIn: "ContractAttrPoolConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ContractConfigData.attrPoolId",
  },
  {
    description: "hero pool",
    definedIn: "HeroDrawData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "HeroDrawProbData.cardPoolId",
  },
  {
    description: "pass",
    definedIn: "BattlePassBaseConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "BattlePassRewardConfigData.bp",
  },
  {
    description: "talent",
    definedIn: "ProficiencyConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ProficiencyConfigData.ParentIds",
  },
  {
    description: "guild research",
    definedIn: "GuildScieneConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "GuildScieneConfigData.ParentIds",
  },
  {
    description: "mine research",
    definedIn: "ResearchConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "ResearchConfigData.ParentIds",
  },
  {
    description: "crop",
    definedIn: "FarmCropConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "FarmCropEventConfigData.cropID",
  },
  {
    description: "special crop",
    definedIn: "FarmSpclCropConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "FarmGrowConfigData.fruitID",
  },
  {
    description: "wheel slot",
    definedIn: "FarmTurntableConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "FarmSpclCropConfigData.turntableID",
  },

  // The map of the guild war.
  {
    description: "tile",
    definedIn: "GVGMapConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "GVGMapRelationConfigData.Type GVGMapPathConfigData.Path",
  },
  {
    description: "tile type",
    definedIn: "GVGMapTypeConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "GVGMapConfigData.Type",
  },
  {
    description: "ground",
    definedIn: "GVGGroundConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn: "GVGMapConfigData.GroundType",
  },
  {
    description: "city",
    definedIn: "GVGMapRelationConfigData.ID",
    pattern: NUMBER_PATTERN,
    usedIn:
      "GVGMapPathConfigData.FromCity GVGMapPathConfigData.ToCity GVGCityRandomConfigData.HomeCity GVGMapRelationConfigData.AroundCity1 GVGMapRelationConfigData.AroundCity2 GVGMapRelationConfigData.AroundCity3 GVGMapRelationConfigData.AroundCity4 GVGMapRelationConfigData.AroundCity5 GVGMapRelationConfigData.AroundCity6",
  },
];
