import { palette } from "#kit/palette";
import type { GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { areFoes, livesIn } from "#scripts/game_data/rules/guild_war_rules";
import { ownId, war } from "../gvg_data_prop";

/** Whose a city or an army is, seen by the player. */
export type WarSide = "own" | "other" | "free";

/** Nobody mistakes his own for others: they are blue, whoever stands against him is red. */
export const sideColors: Record<WarSide, { face: string; text: string }> = {
  own: { face: palette.blue, text: "#a9e4ff" },
  other: { face: palette.red, text: "#ffb3a8" },
  free: { face: palette.cream, text: palette.white },
};

/** Of the other guilds, so that they can be told from each other. */
const BANNERS = ["red", "orange", "purple", "yellow", "green"];

export const ownGuild = () => war().getPlayerData(ownId())?.GuildId ?? 0;

export function sideOf(guildId: number): WarSide {
  if (!guildId) return "free";
  return guildId === ownGuild() ? "own" : "other";
}

/** The player's own home is his, whoever holds its walls. */
export function sideOfCity(city: { cityId: number; GuildId: number } | undefined): WarSide {
  const map = war().getGvgMainData();
  return map && city && livesIn(map, ownGuild(), city.cityId) ? "own" : sideOf(city?.GuildId ?? 0);
}

/** Whose name and banner a city bears: several guilds may live in one, and each sees its own at home. */
export const guildShownAt = (city: { cityId: number; GuildId: number }) =>
  sideOfCity(city) === "own" ? ownGuild() : city.GuildId;

/** Whether a team belongs to the player's guild, or lives where it stands together with that. */
export function isFriend(army: GameGVGPlayer) {
  const map = war().getGvgMainData();
  return map !== undefined && !areFoes(map, army, { GuildId: ownGuild() });
}

/** Path of a guild's banner; a bare pole for nobody's. */
export function bannerOf(guildId: number) {
  const picture = (name: string) => `gvg/images/map/${name}`;
  const side = sideOf(guildId);
  if (side !== "other") return picture(side === "own" ? "banner_blue" : "flag_pole");
  const own = ownGuild();
  const others = (war().getGvgMainData()?.GVGGuild.keys() ?? []).map(Number).filter((id) => id !== own);
  return picture(`banner_${BANNERS[others.sort((a, b) => a - b).indexOf(guildId) % BANNERS.length]}`);
}
