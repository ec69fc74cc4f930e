import { GVGState } from "#scripts/entity/server_constants";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { gvg_city_data } from "./gvg_city_data";
import { getOwnId } from "./gvg_data_prop";
import type { WarMapData } from "./gvg_map_data";
import { GVGUtil } from "./gvg_util";
import { GVGConst, getTileData, type TileData } from "./gvt_tile_data";

/** Width of the map in tiles if its table is missing. */
const DEFAULT_COLUMNS = 38;
/** Height of the map in tiles if its table is missing. */
const DEFAULT_ROWS = 32;

/**
 * Tile on which a city's building is drawn, by the city's own tile (both as uuid), for cities where the two
 * differ. Empty, because there are no such cities at present.
 */
export const City2TileUuid = new Map<number, number>();

/** The size of the map, and positions on it. */
export class WarMap {
  private mapSize?: { width: number; height: number };
  /** Tile of a city, by the tile that its building stands on (both as uuid). */
  private tile2Buildings?: Map<number, number>;

  constructor(private readonly mapData: WarMapData) {}

  getMapSize() {
    const { GVGMapData } = ConfigLoad;
    this.mapSize ??= {
      width: ((GVGMapData.getMaxX() || DEFAULT_COLUMNS) - 1) * GVGConst.TileOffsetX,
      height: ((GVGMapData.getMaxY() || DEFAULT_ROWS) - 1) * GVGConst.TileOffsetY,
    };
    return this.mapSize;
  }

  /**
   * Returns the tile of the city whose building is drawn on this tile (both as uuid). Undefined if there is
   * none.
   */
  getBuildingsOfTile(uuid: number) {
    this.tile2Buildings ??= getBuildings();
    return this.tile2Buildings.get(uuid);
  }

  /** Returns the home tile of the player's guild, or the middle of the map if there is none. */
  getSelfGuildTileData(): TileData | undefined {
    if (!this.mapData.gvgMain) return undefined;
    const guild = this.mapData.getGuildData(this.mapData.getPlayerData(getOwnId())?.GuildId ?? 0);
    const home = guild && gvg_city_data.getCity(guild.HomeId)?.getCityTileData();
    return home ?? getTileData(ConfigLoad.GVGMapData.getCenterUuid());
  }

  /**
   * Returns the tile of the city where the player's team is, to which it marches, or where it will be
   * revived.
   */
  getSelfCurStayTileData(): TileData | undefined {
    const { State = GVGState.DIE, StayCityId = 0 } = this.mapData.getPlayerData(getOwnId()) ?? {};
    const city = State < GVGState.Relive ? gvg_city_data.getCity(StayCityId) : undefined;
    return city?.getCityTileData() ?? this.getSelfGuildTileData();
  }
}

function getBuildings() {
  const buildings = new Map<number, number>();
  for (const { Type } of Object.values(ConfigLoad.GVGMapRelationConfigData.getAll())) {
    const tile = ConfigLoad.GVGMapData.getOne(Type);
    if (!tile) continue;
    const uuid = GVGUtil.getTileUuid(tile.x, tile.y);
    const drawnOn = City2TileUuid.get(uuid);
    const hasBuilding = ConfigLoad.GVGMapTypeConfigData.getField(tile.Type, "BuildingImage");
    if (drawnOn !== undefined) buildings.set(drawnOn, uuid);
    else if (hasBuilding) buildings.set(uuid, uuid);
  }
  return buildings;
}
