import "./field_state_config_data";
import "./fight_tables";
import { ConfigLoad } from "#scripts/game_data/config_load";

const getRow = (bossId: number) => ConfigLoad.GuildBossConfigData.getOne(bossId);

/** Returns the unit ID of a guild boss; 0 if there is none. */
export const getGuildBossUnitId = (bossId: number) =>
  ConfigLoad.FieldStateData.getDataById(getRow(bossId)?.SceneId ?? 0)?._unit_ids[0] ?? 0;

/** Returns the damage that defeats a guild boss once; 0 if a table doesn't list the boss. */
export const getGuildBossHealth = (bossId: number) =>
  (getRow(bossId)?.RealKillHpRatio ?? 0) *
  (ConfigLoad.NpcAttributeData.getDataById(getGuildBossUnitId(bossId))?.Hp ?? 0);
