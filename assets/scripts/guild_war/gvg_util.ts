import { getTileUuid } from "#scripts/game_data/tables/gvg_tables";

/**
 * The part of the map's interface that other classes use. `minX` to `maxY` are the edges of the visible part,
 * in map units.
 */
export interface ShownMap {
  readonly minX: number;
  readonly maxX: number;
  readonly minY: number;
  readonly maxY: number;
  setCamScale(scale: number): void;
  lookAt(tile: { px: number; py: number }): void;
}

export const GVGUtil = {
  getTileUuid,
  /** The map that is shown, or undefined if there is none. `GvgMapComp` sets this. */
  map: undefined as ShownMap | undefined,
};
