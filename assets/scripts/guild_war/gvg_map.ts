import { GVGState } from "#scripts/entity/wire_rules";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { gvg_city_data } from "./gvg_city_data";
import { ownId } from "./gvg_data_prop";
import type { WarMirror } from "./gvg_mirror";
import { GVGUtil } from "./gvg_util";
import { GVGConst, getTileData, type TileData } from "./gvt_tile_data";

/** The size of the map when its table is missing. */
const [COLUMNS, ROWS] = [38, 32];

/** From a city's tile to the one on which its building stands, where that is another; for `getBuildingsOfTile`. */
export const City2TileUuid = new Map<number, number>();

/** Where things are on the map. */
export class WarMap {
  private mapSize?: { width: number; height: number };
  /** By the uuid of the tile, that of the city's own. */
  private tile2Buildings?: Map<number, number>;

  constructor(private readonly mirror: WarMirror) {}

  getMapSize() {
    const { GVGMapData } = ConfigLoad;
    this.mapSize ??= {
      width: ((GVGMapData.getMaxX() || COLUMNS) - 1) * GVGConst.TileOffsetX,
      height: ((GVGMapData.getMaxY() || ROWS) - 1) * GVGConst.TileOffsetY,
    };
    return this.mapSize;
  }

  /** The tile of the city whose building covers this one. */
  getBuildingsOfTile(uuid: number) {
    this.tile2Buildings ??= findBuildings();
    return this.tile2Buildings.get(uuid);
  }

  /** Where the player's guild is at home; the middle of the map for whoever has none there. */
  getSelfGuildTileData(): TileData | undefined {
    if (!this.mirror.gvgMain) return undefined;
    const guild = this.mirror.getGuildData(this.mirror.getPlayerData(ownId())?.GuildId ?? 0);
    const home = guild && gvg_city_data.getCity(guild.HomeId)?.getCityTileData();
    return home ?? getTileData(ConfigLoad.GVGMapData.getCenterUuid());
  }

  /** Where the player's team stands, or comes to stand again. */
  getSelfCurStayTileData(): TileData | undefined {
    const { State = GVGState.DIE, StayCityId = 0 } = this.mirror.getPlayerData(ownId()) ?? {};
    const city = State < GVGState.Relive ? gvg_city_data.getCity(StayCityId) : undefined;
    return city?.getCityTileData() ?? this.getSelfGuildTileData();
  }
}

function findBuildings() {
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
