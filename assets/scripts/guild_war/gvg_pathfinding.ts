import { ConfigLoad } from "#scripts/game_data/config_load";
import { WarRoads } from "#scripts/game_data/rules/guild_war_rules";
import type { GVGTile } from "#scripts/game_data/tables/gvg_tables";
import { getWar } from "./gvg_data_prop";
import { findTile } from "./gvt_tile_data";

let roads: WarRoads | undefined;

/** ID of the city on a tile; 0 for none. */
function findCityId(tileUuid: number) {
  const tile = findTile(tileUuid);
  const cities = Object.values(ConfigLoad.GVGMapRelationConfigData.getAll());
  return cities.find(({ Type }) => Type === tile?.ID)?.ID ?? 0;
}

export const GVGPathfinding = {
  /** Returns the tiles on a team's way from one city to another, including both. Empty if no road is open. */
  moveTo(fromUuid: number, toUuid: number, playerId: number): GVGTile[] {
    const main = getWar().getGvgMainData();
    if (!main) return [];
    roads ??= new WarRoads(ConfigLoad.GVGMapPathConfigData ?? []);
    const guildId = getWar().getPlayerData(playerId)?.GuildId ?? 0;
    const path = roads.findRoute(findCityId(fromUuid), findCityId(toUuid), main, guildId);
    return path.flatMap((id) => ConfigLoad.GVGMapData.getOne(id) ?? []);
  },
};
