import { covertJson } from "#scripts/client_core/modules/table_json";
import { ConfigArrayData, ConfigData } from "./tables/config_data";
import { GuildScieneConfigData, ProficiencyConfigData } from "./tables/config_tree_data";
import {
  DrawCardConfigData,
  DrawCardConstConfigData,
  HeroDrawProbConfigData,
  LegendDrawCardData,
} from "./tables/draw_tables";
import {
  ActivityConfigData,
  BingoRewardConfigData,
  KuangShanACTConfigData,
  PartyConfigData,
  PartyRankConfigData,
} from "./tables/event_tables";
import { FarmGrowConfigData, FarmSpclCropConfigData, FarmTurntableConfigData } from "./tables/farm_tables";
import { GlobalConfigData } from "./tables/global_config_data";
import { GloopPromoteConfigData } from "./tables/gloop_promote_config_data";
import {
  ArtifactAwakeConfigData,
  ArtifactConfigData,
  FashionConfigData,
  GloopGrowthData,
  GoodsConfigData,
} from "./tables/gloop_tables";
import { GVGAwardConfigData, GVGMapData } from "./tables/gvg_tables";
import { HelpConfigData } from "./tables/help_config_data";
import { ItemConfigData } from "./tables/item_config_data";
import { MainPlayerConfigData } from "./tables/main_player_config_data";
import { BaseMountConfigData, SeniorMountConfigData } from "./tables/mount_tables";
import {
  ChampionRewardsConfigData,
  MiningRankConfigData,
  WorldBossRewardsConfigData,
} from "./tables/rank_reward_tables";
import {
  BattlePassRewardConfigData,
  ExchangeGoodsConfigData,
  ResourceJumpConfigData,
} from "./tables/shop_tables";
import type { LoadedTables, TableName, TableRow } from "./tables/table_rows";
import { SevenTaskConfigData, TaskConfigData } from "./tables/task_config_data";

/**
 * Builders of accessors for tables that need a class, a name or a key column of their own. All other tables
 * get a `ConfigArrayData` under the table's name.
 */
const accessorBuilders = {
  MainPlayerData: (t) => new MainPlayerConfigData(t.AttributeFormulaConfigData, t.GoldConsumeConfigData),
  GlobalConfigData: (t) => new GlobalConfigData(t.GlobalConfigData),
  ItemConfigData: (t) => new ItemConfigData(t.ItemConfigData),
  GloopGrowthData: (t) => new GloopGrowthData(t.GloopGrowthData),
  GloopPromoteConfigData: (t) => new GloopPromoteConfigData(t.GloopPromoteConfigData),
  FashionConfigData: (t) => new FashionConfigData(t.FashionConfigData),
  EquipmentConfigData: (t) => new GoodsConfigData(t.EquipmentConfigData),
  SkillConfigData: (t) => new GoodsConfigData(t.SkillConfigData),
  PartnerData: (t) => new GoodsConfigData(t.PartnerConfigData),
  ArtifactConfigData: (t) => new ArtifactConfigData(t.ArtifactConfigData),
  ArtifactAwakeConfigData: (t) => new ArtifactAwakeConfigData(t.ArtifactAwakeConfigData),
  BaseMountConfigData: (t) => new BaseMountConfigData(t.BaseMountConfigData),
  SeniorMountConfigData: (t) => new SeniorMountConfigData(t.SeniorMountConfigData),
  ProficiencyConfigData: (t) => new ProficiencyConfigData(t.ProficiencyConfigData),
  GuildScieneConfigData: (t) => new GuildScieneConfigData(t.GuildScieneConfigData),
  TaskConfigData: (t) => new TaskConfigData(t.TaskConfigData, t.TaskPoolConfigData),
  SevenTaskConfigData: (t) => new SevenTaskConfigData(t.SevenTaskConfigData),
  GuideData: (t) => new ConfigData(t.GuideConfigData),
  HelpConfigData: (t) => new HelpConfigData(t.HelpConfigData),
  DrawCardData: (t) => new DrawCardConfigData(t.DrawCardConfigData),
  DrawCardConstData: (t) => new DrawCardConstConfigData(t.DrawCardConstConfigData),
  HeroDrawProbData: (t) => new HeroDrawProbConfigData(t.HeroDrawProbData),
  LegendDrawCardData: (t) => new LegendDrawCardData(t.LegendDrawCardData),
  ExchangeGoodsConfigData: (t) => new ExchangeGoodsConfigData(t.ExchangeGoodsConfigData),
  BattlePassRewardConfigData: (t) => new BattlePassRewardConfigData(t.BattlePassRewardConfigData),
  ResourceJumpConfigData: (t) => new ResourceJumpConfigData(t.ResourceJumpConfigData),
  ChampionRewardsConfigData: (t) => new ChampionRewardsConfigData(t.ChampionRewardsConfigData),
  MineFightRewardsConfigData: (t) => new MiningRankConfigData(t.MineFightRewardsConfigData),
  WorldBossRewardsConfigData: (t) => new WorldBossRewardsConfigData(t.WorldBossRewardsConfigData),
  ActivityConfigData: (t) => new ActivityConfigData(t.ActivityConfigData),
  BingoRewardConfigData: (t) => new BingoRewardConfigData(t.BingoRewardConfigData),
  KuangShanACTConfigData: (t) => new KuangShanACTConfigData(t.KuangShanACTConfigData),
  PartyConfigData: (t) => new PartyConfigData(t.PartyConfigData),
  PartyRankConfigData: (t) => new PartyRankConfigData(t.PartyRankConfigData),
  FarmGrowConfigData: (t) => new FarmGrowConfigData(t.FarmGrowConfigData),
  FarmSpclCropConfigData: (t) => new FarmSpclCropConfigData(t.FarmSpclCropConfigData),
  FarmTurntableConfigData: (t) => new FarmTurntableConfigData(t.FarmTurntableConfigData),
  MineMoldData: (t) => new ConfigData(t.MineMoldConfigData),
  MineOreData: (t) => new ConfigData(t.MineOreConfigData),
  ResearchData: (t) => new ConfigData(t.ResearchConfigData),
  GVGMapData: (t) => new GVGMapData(t.GVGMapConfigData),
  GVGMapPathConfigData: (t) => t.GVGMapPathConfigData,
  GVGAwardConfigData: (t) => new GVGAwardConfigData(t.GVGAwardConfigData),
  GVGCityRandomConfigData: (t) => new ConfigData(t.GVGCityRandomConfigData, "MapId"),
  GVGWarIdShowConfigData: (t) => new ConfigData(t.GVGWarIdShowConfigData, "WarId"),
} satisfies Record<string, (tables: LoadedTables) => unknown>;

/** Tables for which the battle has its own accessors. */
type BattleTable = "GloopHandBookData" | "NpcAttributeData";
type PlainAccessors = {
  [Name in Exclude<TableName, keyof typeof accessorBuilders | BattleTable>]: ConfigArrayData<TableRow<Name>>;
};
type SpecialAccessors = {
  [Name in keyof typeof accessorBuilders]: ReturnType<(typeof accessorBuilders)[Name]>;
};

/**
 * Contents of `ConfigLoad`. Folders that this one can't import from, such as the battle, declare their own
 * accessors here by declaration merging, and add them with `registerAccessor`.
 */
export interface ConfigLoadEntries extends PlainAccessors, SpecialAccessors {}

declare module "#scripts/client_core/modules/game_tables" {
  interface GameTables extends ConfigLoadEntries {}
}

/** Accessors of all data tables. Empty until the tables have loaded. */
export const ConfigLoad = {} as ConfigLoadEntries;

const registeredBuilders = new Map<string, (tables: LoadedTables) => unknown>();

export function registerAccessor<Name extends keyof ConfigLoadEntries>(
  name: Name,
  build: (tables: LoadedTables) => ConfigLoadEntries[Name],
) {
  registeredBuilders.set(name, build);
}

/** Converts the contents of the table files, by table name. */
export function convertTables(files: Record<string, unknown>): LoadedTables {
  return Object.fromEntries(Object.entries(files).map(([name, table]) => [name, covertJson(table)]));
}

export function rebuildAccessors(tables: LoadedTables) {
  const entries: Record<string, unknown> = {};
  for (const [name, rows] of Object.entries(tables)) entries[name] = new ConfigArrayData<object>(rows);
  for (const [name, build] of [...Object.entries(accessorBuilders), ...registeredBuilders])
    entries[name] = build(tables);
  Object.assign(ConfigLoad, entries);
}
