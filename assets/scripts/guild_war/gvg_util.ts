import { getTileUuid } from "#scripts/game_data/tables/gvg_tables";

/** What others ask of the map while it is shown; the visible part is in the map's own units. */
export interface ShownMap {
  readonly minX: number;
  readonly maxX: number;
  readonly minY: number;
  readonly maxY: number;
  setCamScale(scale: number): void;
  lookAt(place: { px: number; py: number }): void;
}

export const GVGUtil = {
  getTileUuid,
  /** Set by the map itself, as long as it is there. */
  map: undefined as ShownMap | undefined,
};
