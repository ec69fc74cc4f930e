import "./field_state_config_data";
import "./fight_tables";
import { ConfigLoad } from "#scripts/game_data/config_load";

const rowOf = (bossId: number) => ConfigLoad.GuildBossConfigData.getOne(bossId);

/** The unit that a guild's boss is in his fight; 0 for none. */
export const guildBossUnit = (bossId: number) =>
  ConfigLoad.FieldStateData.getDataById(rowOf(bossId)?.SceneId ?? 0)?._unit_ids[0] ?? 0;

/** What it takes to bring a guild's boss down once; 0 when a table lacks him. */
export const guildBossHealth = (bossId: number) =>
  (rowOf(bossId)?.RealKillHpRatio ?? 0) *
  (ConfigLoad.NpcAttributeData.getDataById(guildBossUnit(bossId))?.Hp ?? 0);
