import "#scripts/battle/definitions/field_state_config_data";
import "#scripts/battle/definitions/fight_tables";
import { ConfigLoad, rebuildAccessors } from "#scripts/game_data/config_load";
import { ShardRules } from "#scripts/game_data/rules/shard_rules";
import { ConfigData, groupRows } from "#scripts/game_data/tables/config_data";
import { loadTablesFromFolder } from "#server/load_tables";

/** The rows as loaded, by table. */
export const loadedTables = loadTablesFromFolder();
rebuildAccessors(loadedTables);

/** The accessors through which the client reads the tables. */
export const tables = ConfigLoad;

/** Returns a number from the global settings, by row ID. */
export const getSetting = (row: number) => tables.GlobalConfigData.getInt(row);

// Tables without an accessor in `tables`, because the client reads them through its own code for fights and
// unlocks.
export const stages = new ConfigData(loadedTables.FieldStateConfigData);
export const dungeons = new ConfigData(loadedTables.ZonesConfigData);
export const gloopBook = new ConfigData(loadedTables.GloopHandBookData);
export const unlockRules = new ConfigData(loadedTables.UnlockSystemData, "TargetType");
export const shardRules = new ShardRules(loadedTables);
export const questsByPool = groupRows(loadedTables.TaskConfigData ?? [], "poolId");
