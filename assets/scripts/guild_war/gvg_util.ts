import { getTileUuid } from "#scripts/game_data/tables/gvg_tables";

/** The parts of the map that other classes use. `minX` to `maxY` limit its visible part, in map units. */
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
  /** The map on the screen, which sets this itself; undefined while there is none. */
  map: undefined as ShownMap | undefined,
};
