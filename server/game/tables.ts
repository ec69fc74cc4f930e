import "#scripts/battle/facts/field_state_config_data";
import "#scripts/battle/facts/fight_tables";
import { buildConfigLoad, ConfigLoad } from "#scripts/game_data/config_load";
import { ShardRules } from "#scripts/game_data/rules/shard_rules";
import { ConfigData, groupRows } from "#scripts/game_data/tables/config_data";
import { loadTablesFromFolder } from "#server/load_tables";

/** The bare rows, by table. */
export const loaded = loadTablesFromFolder();
buildConfigLoad(loaded);

/** The accessors that the client reads the tables through. */
export const tables = ConfigLoad;

/** A number out of the settings, by its row. */
export const setting = (row: number) => tables.GlobalConfigData.getInt(row);

// The client reads these through its fights and its unlocks; here the bare rows do.
export const stages = new ConfigData(loaded.FieldStateConfigData);
export const dungeons = new ConfigData(loaded.ZonesConfigData);
export const gloopBook = new ConfigData(loaded.GloopHandBookData);
export const unlockRules = new ConfigData(loaded.UnlockSystemData, "TargetType");
export const shardRules = new ShardRules(loaded);
export const questsByPool = groupRows(loaded.TaskConfigData ?? [], "poolId");
