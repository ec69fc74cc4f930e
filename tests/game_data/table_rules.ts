/** Columns as "Table.Column", separated by spaces. */
type Columns = string;

export interface Reference {
  what: string;
  /** Columns that contain all valid names. */
  definedIn: Columns;
  /** Finds the names within a cell. */
  pattern: RegExp;
  /** Columns that use the names. "Table.*" stands for all cells of a table, "*" for those of all tables. */
  usedIn: Columns;
}

const number = /(?<![\d.-])[1-9]\d*(?![\d.])/g;
const WORD_PATTERN = /[A-Za-z]\w*/g;

export const references: Reference[] = [
  // Names that can be recognized by their form.
  {
    what: "item",
    definedIn:
      "ItemConfigData.ID BoxConfigData.ID WingsAttributeConfigData.WingsGroupId ArtifactAwakeConfigData.ID",
    // Round numbers aren't items, but the health of late bosses.
    pattern: /(?<![\d.])(?!\d{3}00000)1[12]\d{6}(?![\d.])/g,
    usedIn: "*",
  },
  { what: "product", definedIn: "ProductsConfigData.productId", pattern: /H5_P20551_\w+/g, usedIn: "*" },
  { what: "gloop", definedIn: "GloopHandBookData.ID", pattern: /(?<![\d.])1901\d{4}(?![\d.])/g, usedIn: "*" },
  {
    what: "stage",
    definedIn: "FieldStateConfigData.ID",
    pattern: /(?<=(?:MainFieldState:|"field_state","id":))\d+/g,
    usedIn: "*",
  },
  {
    what: "stage",
    definedIn: "FieldStateConfigData.ID",
    pattern: /(?<![\d.])22\d{7}(?![\d.])/g,
    usedIn:
      "StoreConfigData.condition TimeLimitConfigData.condition TaskConfigData.argument_1 GlobalConfigData.Value",
  },
  {
    what: "task",
    definedIn: "TaskConfigData.ID",
    pattern: /(?<![\d.])510\d{5}(?![\d.])/g,
    usedIn: "GuideConfigData.* UnlockSystemData.UnlockCondition StoreConfigData.popcondition",
  },

  // Fights.
  {
    what: "stage",
    definedIn: "FieldStateConfigData.ID",
    pattern: number,
    usedIn:
      "FieldStateConfigData.BossFieldID FieldStateConfigData.ParentID FieldStateConfigData.NextID FieldStateConfigData.IncomeId WorldBossOrganizeConfigData.LevelID GuildBossConfigData.SceneId DungeonMountConfigData.MountStartID DungeonMountConfigData.MountEndID WestJourneyRewardsConfigData.DNTGStartID WestJourneyRewardsConfigData.DNTGEndID ProgressChampionSegmentConfigData.RobotFirstStage",
  },
  {
    what: "unit",
    definedIn: "UnitDataConfigData.ID",
    pattern: number,
    usedIn: "FieldStateConfigData.UnitIDs PartnerConfigData.UnitID NpcAttributeData.ID GloopHandBookData.ID",
  },
  {
    what: "monster strength",
    definedIn: "NpcAttributeData.ID",
    pattern: number,
    usedIn: "FieldStateConfigData.UnitIDs",
  },
  {
    what: "skill",
    definedIn: "SkillDataConfigData.ID",
    pattern: number,
    usedIn:
      "UnitDataConfigData.Skills FieldStateConfigData.ZoneSkills WingsAttributeConfigData.SkillID_1 WingsAttributeConfigData.SkillID_2 WingsAttributeConfigData.SkillID_3 SeniorWingConfigData.Skill SeniorMountConfigData.Skill GloopHandBookData.selfInitSkill GloopHandBookData.selfSkill GloopHandBookData.selfSkillPVP",
  },
  {
    what: "skill",
    definedIn: "SkillDataConfigData.ID",
    pattern: /(?<=(?:DoSkillAction|RegEventHandler),)\d+/g,
    usedIn: "SkillDataConfigData.* StateDataConfigData.*",
  },
  {
    what: "skill group",
    definedIn: "SkillDataConfigData.GroupID",
    pattern: number,
    usedIn:
      "SkillConfigData.GroupID RemainsConfigData.SkillGroupID ArtifactConfigData.BattleSkillIIds GloopHandBookData.selfbreakSkillID GloopHandBookData.selfpassiveSkillID GloopHandBookData.selfextraSkillID GloopHandBookData.selfbreakSkillIDPVP GloopHandBookData.selfpassiveSkillIDPVP GloopHandBookData.selfextraSkillIDPVP",
  },
  {
    what: "state",
    definedIn: "StateDataConfigData.ID",
    pattern: /(?<=AddState,-?\d+,)\d+/g,
    usedIn: "SkillDataConfigData.* StateDataConfigData.*",
  },
  {
    what: "figure",
    definedIn: "RoleSkinData.roleId",
    pattern: number,
    usedIn: "UnitDataConfigData.SkinID SkillSkinData.callRoleId",
  },
  { what: "skeleton", definedIn: "RoleSpineData.spineId", pattern: number, usedIn: "RoleSkinData.spineId" },
  {
    what: "skill skin",
    definedIn: "SkillSkinData.skillId",
    pattern: WORD_PATTERN,
    usedIn:
      "SkillDataConfigData.SkinId StateDataConfigData.SkinId RemainsConfigData.SkillSkinId UnitDataConfigData.AttackSkinId SkillSkinData.addSkillSkin",
  },
  {
    what: "effect",
    definedIn: "EffectSkinData.effectId",
    pattern: WORD_PATTERN,
    usedIn: "SkillSkinData.effectId SkillSkinData.hitEffId RoleSkinData.beHitEffectId",
  },
  {
    what: "projectile",
    definedIn: "EffectActionData.actionId",
    pattern: WORD_PATTERN,
    usedIn: "SkillSkinData.actionId",
  },

  // Events, mails and locks.
  {
    what: "task pool",
    definedIn: "TaskPoolConfigData.ID",
    pattern: number,
    usedIn:
      "TaskConfigData.poolId UltimateAdventurerConfigData.DayTaskGroup UltimateAdventurerStageConfigData.TargetGroup",
  },
  {
    what: "event",
    definedIn: "ActivityConfigData.ID",
    pattern: number,
    usedIn:
      "ActivitySubConfigData.RelatedActID ActivityStoreConfigData.actID ExchangeStoreConfigData.actId ExchangeItemsConfigData.actId TaskConfigData.actId SevenTaskConfigData.actId",
  },
  {
    what: "event part",
    definedIn: "ActivitySubConfigData.ID",
    pattern: number,
    usedIn:
      "ExchangeStoreConfigData.actChildId ExchangeItemsConfigData.subActId TaskConfigData.actChildId GoodLuckConfigData.subActId GoodLuckOrderConfigData.subActId",
  },
  {
    what: "exchange item",
    definedIn: "ExchangeGoodsConfigData.ID",
    pattern: number,
    usedIn: "ExchangeStoreConfigData.goodsID",
  },
  {
    what: "store",
    definedIn: "StoreConfigData.storeID",
    pattern: number,
    usedIn: "ActivitySubConfigData.storeID Draw10000TimeData.storeID",
  },
  {
    what: "store",
    definedIn: "StoreConfigData.storeID",
    pattern: /(?<="stores","field1":"[\d,]*)\d+/g,
    usedIn: "ActivityVariableConfigData.*",
  },
  {
    what: "treasure",
    definedIn: "TreasureConfigData.ID",
    pattern: number,
    usedIn: "TreasurePassRewardConfigData.TreasureID",
  },
  {
    what: "event stage",
    definedIn: "UltimateAdventurerStageConfigData.ID",
    pattern: number,
    usedIn: "UltimateAdventurerConfigData.StageGroup",
  },
  {
    what: "mail",
    definedIn: "MailConfigData.ID",
    pattern: number,
    usedIn: "ProgressChampionConfigData.MailID",
  },
  {
    what: "mail",
    definedIn: "MailConfigData.ID",
    pattern: /(?<=Mail)\d+/g,
    usedIn: "UnlockSystemData.TargetType",
  },
  {
    what: "mail",
    definedIn: "MailConfigData.ID",
    pattern: /(?<="RankMail",.*"field2":)\d+/g,
    usedIn: "ActivityVariableConfigData.*",
  },
  {
    what: "help text",
    definedIn: "HelpConfigData.name",
    pattern: WORD_PATTERN,
    usedIn: "ActivityConfigData.HelpName HeroDrawData.help",
  },
  {
    what: "unlock rule",
    definedIn: "UnlockSystemData.TargetType",
    pattern: WORD_PATTERN,
    usedIn: "ChatNoticeConfigData.unlock ActivityPreviewConfigData.TargetType",
  },
  {
    what: "unlock rule",
    definedIn: "UnlockSystemData.TargetType",
    pattern: /(?<="targetType":")[^"]+/g,
    usedIn: "GuideConfigData.*",
  },

  // Leagues and robots.
  { what: "league", definedIn: "ArenaGroupData.ID", pattern: number, usedIn: "ArenaRewardData.rankLevel" },
  {
    what: "league",
    definedIn: "ChampionSegmentConfigData.ID",
    pattern: number,
    usedIn: "ChampionRewardsConfigData.DanId ChampionEnemyConfigData.DanId",
  },
  {
    what: "league",
    definedIn: "ProgressChampionSegmentConfigData.ID",
    pattern: number,
    usedIn: "ProgressChampionRewardsConfigData.DanId ProgressChampionSegmentConfigData.Dans",
  },
  {
    what: "league",
    definedIn: "MineFightDanConfigData.ID",
    pattern: number,
    usedIn: "MineFightRewardsConfigData.DanId MineFightDanConfigData.Dans",
  },
  {
    what: "robot",
    definedIn: "RobotInfoConfigData.ID",
    pattern: number,
    usedIn: "ChampionEnemyConfigData.RobotId",
  },

  // What players collect and upgrade.
  {
    what: "box reward",
    definedIn: "BoxRewardConfigData.ID",
    pattern: number,
    usedIn: "BoxConfigData.rewards",
  },
  {
    what: "next gear",
    definedIn: "EquipmentConfigData.ID",
    pattern: number,
    usedIn: "EquipmentConfigData.NextId",
  },
  {
    what: "next pet",
    definedIn: "PartnerConfigData.ID",
    pattern: number,
    usedIn: "PartnerConfigData.NextId",
  },
  { what: "next book", definedIn: "SkillConfigData.ID", pattern: number, usedIn: "SkillConfigData.NextId" },
  {
    what: "ring",
    definedIn: "ArtifactConfigData.ID",
    pattern: number,
    usedIn: "ArtifactConfigData.NextId ArtifactAwakeConfigData.OriginId",
  },
  {
    what: "awakened ring",
    definedIn: "ArtifactAwakeConfigData.ID",
    pattern: number,
    usedIn: "ArtifactAwakeConfigData.NextId",
  },
  {
    what: "attribute pool",
    definedIn: "ContractAttrPoolConfigData.ID",
    pattern: number,
    usedIn: "ContractConfigData.attrPoolId",
  },
  { what: "hero pool", definedIn: "HeroDrawData.ID", pattern: number, usedIn: "HeroDrawProbData.cardPoolId" },
  {
    what: "pass",
    definedIn: "BattlePassBaseConfigData.ID",
    pattern: number,
    usedIn: "BattlePassRewardConfigData.bp",
  },
  {
    what: "talent",
    definedIn: "ProficiencyConfigData.ID",
    pattern: number,
    usedIn: "ProficiencyConfigData.ParentIds",
  },
  {
    what: "guild research",
    definedIn: "GuildScieneConfigData.ID",
    pattern: number,
    usedIn: "GuildScieneConfigData.ParentIds",
  },
  {
    what: "mine research",
    definedIn: "ResearchConfigData.ID",
    pattern: number,
    usedIn: "ResearchConfigData.ParentIds",
  },
  {
    what: "crop",
    definedIn: "FarmCropConfigData.ID",
    pattern: number,
    usedIn: "FarmCropEventConfigData.cropID",
  },
  {
    what: "special crop",
    definedIn: "FarmSpclCropConfigData.ID",
    pattern: number,
    usedIn: "FarmGrowConfigData.fruitID",
  },
  {
    what: "wheel slot",
    definedIn: "FarmTurntableConfigData.ID",
    pattern: number,
    usedIn: "FarmSpclCropConfigData.turntableID",
  },

  // The map of the guild war.
  {
    what: "tile",
    definedIn: "GVGMapConfigData.ID",
    pattern: number,
    usedIn: "GVGMapRelationConfigData.Type GVGMapPathConfigData.Path",
  },
  {
    what: "tile type",
    definedIn: "GVGMapTypeConfigData.ID",
    pattern: number,
    usedIn: "GVGMapConfigData.Type",
  },
  {
    what: "ground",
    definedIn: "GVGGroundConfigData.ID",
    pattern: number,
    usedIn: "GVGMapConfigData.GroundType",
  },
  {
    what: "city",
    definedIn: "GVGMapRelationConfigData.ID",
    pattern: number,
    usedIn:
      "GVGMapPathConfigData.FromCity GVGMapPathConfigData.ToCity GVGCityRandomConfigData.HomeCity GVGMapRelationConfigData.AroundCity1 GVGMapRelationConfigData.AroundCity2 GVGMapRelationConfigData.AroundCity3 GVGMapRelationConfigData.AroundCity4 GVGMapRelationConfigData.AroundCity5 GVGMapRelationConfigData.AroundCity6",
  },
];
