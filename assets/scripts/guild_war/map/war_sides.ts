import { palette } from "#kit/palette";
import type { GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { areEnemies, hasHomeIn } from "#scripts/game_data/rules/guild_war_rules";
import { getOwnId, getWar } from "../gvg_data_prop";

/** Side of a city or an army, as seen by the player. */
export type WarSide = "own" | "other" | "free";

/** Colors of the sides. The player's own side is always blue, and opponents are red. */
export const sideColors: Record<WarSide, { face: string; text: string }> = {
  own: { face: palette.blue, text: "#a9e4ff" },
  other: { face: palette.red, text: "#ffb3a8" },
  free: { face: palette.cream, text: palette.white },
};

/** Banner colors that distinguish the other guilds. */
const BANNER_COLORS = ["red", "orange", "purple", "yellow", "green"];

export const getOwnGuildId = () => getWar().getPlayerData(getOwnId())?.GuildId ?? 0;

export function getSide(guildId: number): WarSide {
  if (!guildId) return "free";
  return guildId === getOwnGuildId() ? "own" : "other";
}

/** Returns a city's side. The player's home counts as "own", no matter which guild holds its walls. */
export function getCitySide(city: { cityId: number; GuildId: number } | undefined): WarSide {
  const map = getWar().getGvgMainData();
  return map && city && hasHomeIn(map, getOwnGuildId(), city.cityId) ? "own" : getSide(city?.GuildId ?? 0);
}

/** Guild whose name and banner a city shows. Guilds that share a home each see their own there. */
export const getShownGuildId = (city: { cityId: number; GuildId: number }) =>
  getCitySide(city) === "own" ? getOwnGuildId() : city.GuildId;

/** Whether an army belongs to the player's guild, or is in a home that its guild shares with the player's. */
export function isFriend(army: GameGVGPlayer) {
  const map = getWar().getGvgMainData();
  return map !== undefined && !areEnemies(map, army, { GuildId: getOwnGuildId() });
}

/** Path of a guild's banner, or of a bare pole if there is no guild. */
export function getBannerPath(guildId: number) {
  const getPath = (name: string) => `gvg/images/map/${name}`;
  const side = getSide(guildId);
  if (side !== "other") return getPath(side === "own" ? "banner_blue" : "flag_pole");
  const ownGuildId = getOwnGuildId();
  const others = (getWar().getGvgMainData()?.GVGGuild.keys() ?? [])
    .map(Number)
    .filter((id) => id !== ownGuildId);
  return getPath(
    `banner_${BANNER_COLORS[others.sort((a, b) => a - b).indexOf(guildId) % BANNER_COLORS.length]}`,
  );
}
