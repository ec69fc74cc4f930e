import "./field_state_config_data";
import "./fight_tables";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** For each second of a fight. */
const FELT = 1000;

/**
 * What a guild's boss feels of damage done in so many seconds. Friends soon lie a million times apart: the logarithm
 * lets all of them see what they have done, and whoever is stronger still does more.
 */
export const feltDamage = (damage: number, seconds: number) =>
  seconds > 0 ? Math.round(FELT * seconds * Math.log1p(Math.max(0, damage) / seconds)) : 0;

const rowOf = (bossId: number) => ConfigLoad.GuildBossConfigData.getOne(bossId);

/** The unit that a guild's boss is in his fight; 0 for none. */
export const guildBossUnit = (bossId: number) =>
  ConfigLoad.FieldStateData.getDataById(rowOf(bossId)?.SceneId ?? 0)?._unit_ids[0] ?? 0;

/** What it takes to bring a guild's boss down once; 0 when a table lacks him. */
export const guildBossHealth = (bossId: number) =>
  (rowOf(bossId)?.RealKillHpRatio ?? 0) *
  (ConfigLoad.NpcAttributeData.getDataById(guildBossUnit(bossId))?.Hp ?? 0);
