/** Columns as "Table.Column", separated by spaces. */
type Places = string;

export interface Reference {
  what: string;
  /** Columns that contain all valid names. */
  exists: Places;
  /** Finds the names within a cell. */
  looks: RegExp;
  /** Columns that use the names. "Table.*" stands for all cells of a table, "*" for those of all tables. */
  where: Places;
}

const number = /(?<![\d.-])[1-9]\d*(?![\d.])/g;
const word = /[A-Za-z]\w*/g;

export const references: Reference[] = [
  // Names that can be recognized by their form.
  {
    what: "item",
    exists:
      "ItemConfigData.ID BoxConfigData.ID WingsAttributeConfigData.WingsGroupId ArtifactAwakeConfigData.ID",
    // Round numbers are the health of late bosses.
    looks: /(?<![\d.])(?!\d{3}00000)1[12]\d{6}(?![\d.])/g,
    where: "*",
  },
  { what: "product", exists: "ProductsConfigData.productId", looks: /H5_P20551_\w+/g, where: "*" },
  { what: "gloop", exists: "GloopHandBookData.ID", looks: /(?<![\d.])1901\d{4}(?![\d.])/g, where: "*" },
  {
    what: "stage",
    exists: "FieldStateConfigData.ID",
    looks: /(?<=(?:MainFieldState:|"field_state","id":))\d+/g,
    where: "*",
  },
  {
    what: "stage",
    exists: "FieldStateConfigData.ID",
    looks: /(?<![\d.])22\d{7}(?![\d.])/g,
    where:
      "StoreConfigData.condition TimeLimitConfigData.condition TaskConfigData.argument_1 GlobalConfigData.Value",
  },
  {
    what: "task",
    exists: "TaskConfigData.ID",
    looks: /(?<![\d.])510\d{5}(?![\d.])/g,
    where: "GuideConfigData.* UnlockSystemData.UnlockCondition StoreConfigData.popcondition",
  },

  // Fights.
  {
    what: "stage",
    exists: "FieldStateConfigData.ID",
    looks: number,
    where:
      "FieldStateConfigData.BossFieldID FieldStateConfigData.ParentID FieldStateConfigData.NextID FieldStateConfigData.IncomeId WorldBossOrganizeConfigData.LevelID GuildBossConfigData.SceneId DungeonMountConfigData.MountStartID DungeonMountConfigData.MountEndID WestJourneyRewardsConfigData.DNTGStartID WestJourneyRewardsConfigData.DNTGEndID ProgressChampionSegmentConfigData.RobotFirstStage",
  },
  {
    what: "unit",
    exists: "UnitDataConfigData.ID",
    looks: number,
    where: "FieldStateConfigData.UnitIDs PartnerConfigData.UnitID NpcAttributeData.ID GloopHandBookData.ID",
  },
  {
    what: "monster strength",
    exists: "NpcAttributeData.ID",
    looks: number,
    where: "FieldStateConfigData.UnitIDs",
  },
  {
    what: "skill",
    exists: "SkillDataConfigData.ID",
    looks: number,
    where:
      "UnitDataConfigData.Skills FieldStateConfigData.ZoneSkills WingsAttributeConfigData.SkillID_1 WingsAttributeConfigData.SkillID_2 WingsAttributeConfigData.SkillID_3 SeniorWingConfigData.Skill SeniorMountConfigData.Skill GloopHandBookData.selfInitSkill GloopHandBookData.selfSkill GloopHandBookData.selfSkillPVP",
  },
  {
    what: "skill",
    exists: "SkillDataConfigData.ID",
    looks: /(?<=(?:DoSkillAction|RegEventHandler),)\d+/g,
    where: "SkillDataConfigData.* StateDataConfigData.*",
  },
  {
    what: "skill group",
    exists: "SkillDataConfigData.GroupID",
    looks: number,
    where:
      "SkillConfigData.GroupID RemainsConfigData.SkillGroupID ArtifactConfigData.BattleSkillIIds GloopHandBookData.selfbreakSkillID GloopHandBookData.selfpassiveSkillID GloopHandBookData.selfextraSkillID GloopHandBookData.selfbreakSkillIDPVP GloopHandBookData.selfpassiveSkillIDPVP GloopHandBookData.selfextraSkillIDPVP",
  },
  {
    what: "state",
    exists: "StateDataConfigData.ID",
    looks: /(?<=AddState,-?\d+,)\d+/g,
    where: "SkillDataConfigData.* StateDataConfigData.*",
  },
  {
    what: "figure",
    exists: "RoleSkinData.roleId",
    looks: number,
    where: "UnitDataConfigData.SkinID SkillSkinData.callRoleId",
  },
  { what: "skeleton", exists: "RoleSpineData.spineId", looks: number, where: "RoleSkinData.spineId" },
  {
    what: "skill skin",
    exists: "SkillSkinData.skillId",
    looks: word,
    where:
      "SkillDataConfigData.SkinId StateDataConfigData.SkinId RemainsConfigData.SkillSkinId UnitDataConfigData.AttackSkinId SkillSkinData.addSkillSkin",
  },
  {
    what: "effect",
    exists: "EffectSkinData.effectId",
    looks: word,
    where: "SkillSkinData.effectId SkillSkinData.hitEffId RoleSkinData.beHitEffectId",
  },
  { what: "projectile", exists: "EffectActionData.actionId", looks: word, where: "SkillSkinData.actionId" },

  // Events, mails and locks.
  {
    what: "task pool",
    exists: "TaskPoolConfigData.ID",
    looks: number,
    where:
      "TaskConfigData.poolId UltimateAdventurerConfigData.DayTaskGroup UltimateAdventurerStageConfigData.TargetGroup",
  },
  {
    what: "event",
    exists: "ActivityConfigData.ID",
    looks: number,
    where:
      "ActivitySubConfigData.RelatedActID ActivityStoreConfigData.actID ExchangeStoreConfigData.actId ExchangeItemsConfigData.actId TaskConfigData.actId SevenTaskConfigData.actId",
  },
  {
    what: "event part",
    exists: "ActivitySubConfigData.ID",
    looks: number,
    where:
      "ExchangeStoreConfigData.actChildId ExchangeItemsConfigData.subActId TaskConfigData.actChildId GoodLuckConfigData.subActId GoodLuckOrderConfigData.subActId",
  },
  {
    what: "exchange item",
    exists: "ExchangeGoodsConfigData.ID",
    looks: number,
    where: "ExchangeStoreConfigData.goodsID",
  },
  {
    what: "store",
    exists: "StoreConfigData.storeID",
    looks: number,
    where: "ActivitySubConfigData.storeID Draw10000TimeData.storeID",
  },
  {
    what: "store",
    exists: "StoreConfigData.storeID",
    looks: /(?<="stores","field1":"[\d,]*)\d+/g,
    where: "ActivityVariableConfigData.*",
  },
  {
    what: "treasure",
    exists: "TreasureConfigData.ID",
    looks: number,
    where: "TreasurePassRewardConfigData.TreasureID",
  },
  {
    what: "event stage",
    exists: "UltimateAdventurerStageConfigData.ID",
    looks: number,
    where: "UltimateAdventurerConfigData.StageGroup",
  },
  { what: "mail", exists: "MailConfigData.ID", looks: number, where: "ProgressChampionConfigData.MailID" },
  { what: "mail", exists: "MailConfigData.ID", looks: /(?<=Mail)\d+/g, where: "UnlockSystemData.TargetType" },
  {
    what: "mail",
    exists: "MailConfigData.ID",
    looks: /(?<="RankMail",.*"field2":)\d+/g,
    where: "ActivityVariableConfigData.*",
  },
  {
    what: "help text",
    exists: "HelpConfigData.name",
    looks: word,
    where: "ActivityConfigData.HelpName HeroDrawData.help",
  },
  {
    what: "unlock rule",
    exists: "UnlockSystemData.TargetType",
    looks: word,
    where: "ChatNoticeConfigData.unlock ActivityPreviewConfigData.TargetType",
  },
  {
    what: "unlock rule",
    exists: "UnlockSystemData.TargetType",
    looks: /(?<="targetType":")[^"]+/g,
    where: "GuideConfigData.*",
  },

  // Leagues and robots.
  { what: "league", exists: "ArenaGroupData.ID", looks: number, where: "ArenaRewardData.rankLevel" },
  {
    what: "league",
    exists: "ChampionSegmentConfigData.ID",
    looks: number,
    where: "ChampionRewardsConfigData.DanId ChampionEnemyConfigData.DanId",
  },
  {
    what: "league",
    exists: "ProgressChampionSegmentConfigData.ID",
    looks: number,
    where: "ProgressChampionRewardsConfigData.DanId ProgressChampionSegmentConfigData.Dans",
  },
  {
    what: "league",
    exists: "MineFightDanConfigData.ID",
    looks: number,
    where: "MineFightRewardsConfigData.DanId MineFightDanConfigData.Dans",
  },
  {
    what: "robot",
    exists: "RobotInfoConfigData.ID",
    looks: number,
    where: "ChampionEnemyConfigData.RobotId",
  },

  // What players collect and upgrade.
  { what: "box reward", exists: "BoxRewardConfigData.ID", looks: number, where: "BoxConfigData.rewards" },
  { what: "next gear", exists: "EquipmentConfigData.ID", looks: number, where: "EquipmentConfigData.NextId" },
  { what: "next pet", exists: "PartnerConfigData.ID", looks: number, where: "PartnerConfigData.NextId" },
  { what: "next book", exists: "SkillConfigData.ID", looks: number, where: "SkillConfigData.NextId" },
  {
    what: "ring",
    exists: "ArtifactConfigData.ID",
    looks: number,
    where: "ArtifactConfigData.NextId ArtifactAwakeConfigData.OriginId",
  },
  {
    what: "awakened ring",
    exists: "ArtifactAwakeConfigData.ID",
    looks: number,
    where: "ArtifactAwakeConfigData.NextId",
  },
  {
    what: "attribute pool",
    exists: "ContractAttrPoolConfigData.ID",
    looks: number,
    where: "ContractConfigData.attrPoolId",
  },
  { what: "hero pool", exists: "HeroDrawData.ID", looks: number, where: "HeroDrawProbData.cardPoolId" },
  {
    what: "pass",
    exists: "BattlePassBaseConfigData.ID",
    looks: number,
    where: "BattlePassRewardConfigData.bp",
  },
  {
    what: "talent",
    exists: "ProficiencyConfigData.ID",
    looks: number,
    where: "ProficiencyConfigData.ParentIds",
  },
  {
    what: "guild research",
    exists: "GuildScieneConfigData.ID",
    looks: number,
    where: "GuildScieneConfigData.ParentIds",
  },
  {
    what: "mine research",
    exists: "ResearchConfigData.ID",
    looks: number,
    where: "ResearchConfigData.ParentIds",
  },
  { what: "crop", exists: "FarmCropConfigData.ID", looks: number, where: "FarmCropEventConfigData.cropID" },
  {
    what: "special crop",
    exists: "FarmSpclCropConfigData.ID",
    looks: number,
    where: "FarmGrowConfigData.fruitID",
  },
  {
    what: "wheel slot",
    exists: "FarmTurntableConfigData.ID",
    looks: number,
    where: "FarmSpclCropConfigData.turntableID",
  },

  // The map of the guild war.
  {
    what: "tile",
    exists: "GVGMapConfigData.ID",
    looks: number,
    where: "GVGMapRelationConfigData.Type GVGMapPathConfigData.Path",
  },
  { what: "tile type", exists: "GVGMapTypeConfigData.ID", looks: number, where: "GVGMapConfigData.Type" },
  { what: "ground", exists: "GVGGroundConfigData.ID", looks: number, where: "GVGMapConfigData.GroundType" },
  {
    what: "city",
    exists: "GVGMapRelationConfigData.ID",
    looks: number,
    where:
      "GVGMapPathConfigData.FromCity GVGMapPathConfigData.ToCity GVGCityRandomConfigData.HomeCity GVGMapRelationConfigData.AroundCity1 GVGMapRelationConfigData.AroundCity2 GVGMapRelationConfigData.AroundCity3 GVGMapRelationConfigData.AroundCity4 GVGMapRelationConfigData.AroundCity5 GVGMapRelationConfigData.AroundCity6",
  },
];
