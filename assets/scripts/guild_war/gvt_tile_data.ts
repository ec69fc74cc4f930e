import { ConfigLoad } from "#scripts/game_data/config_load";
import type { GVGTile } from "#scripts/game_data/tables/gvg_tables";

/** Between the middles of two tiles. */
export const GVGConst = { TileOffsetX: 128, TileOffsetY: 128 } as const;

/** Where the middle of a tile lies on the map, whose first tile is at its lower left. */
export interface TileData {
  uuid: number;
  px: number;
  py: number;
}

let tiles: { table: object; byUuid: Map<number, GVGTile> } | undefined;

/** A row of the map by the tile's uuid. */
export function tileWith(uuid: number) {
  const table = ConfigLoad.GVGMapData;
  if (tiles?.table !== table)
    tiles = { table, byUuid: new Map(Object.values(table.getAll()).map((tile) => [tile.uuid, tile])) };
  return tiles.byUuid.get(uuid);
}

export function getTileData(uuid: number): TileData | undefined {
  const tile = tileWith(uuid);
  if (!tile) return undefined;
  return {
    uuid,
    px: (tile.x - 1) * GVGConst.TileOffsetX,
    py: (tile.y - 1) * GVGConst.TileOffsetY,
  };
}
