import { ConfigLoad } from "#scripts/game_data/config_load";
import type { GVGTile } from "#scripts/game_data/tables/gvg_tables";

/** Distance between the centers of two neighboring tiles. */
export const GVGConst = { TileOffsetX: 128, TileOffsetY: 128 } as const;

/** Position of a tile's center on the map. The first tile is at the lower left. */
export interface TileData {
  uuid: number;
  px: number;
  py: number;
}

let tiles: { table: object; byUuid: Map<number, GVGTile> } | undefined;

/** Returns a tile's row in the map's table. */
export function findTile(uuid: number) {
  const table = ConfigLoad.GVGMapData;
  if (tiles?.table !== table)
    tiles = { table, byUuid: new Map(Object.values(table.getAll()).map((tile) => [tile.uuid, tile])) };
  return tiles.byUuid.get(uuid);
}

export function getTileData(uuid: number): TileData | undefined {
  const tile = findTile(uuid);
  if (!tile) return undefined;
  return {
    uuid,
    px: (tile.x - 1) * GVGConst.TileOffsetX,
    py: (tile.y - 1) * GVGConst.TileOffsetY,
  };
}
