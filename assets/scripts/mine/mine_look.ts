import { type Color, toColor, toRgb } from "#engine/color";
import type { MineItem } from "#scripts/entity/mine_records";
import { MineConst } from "./mine_const";

const { SlotType, MineItemPath } = MineConst;

/**
 * Tints of the soil from top to bottom, then from the start again. White leaves the image's brown as it is.
 */
const LAYER_COLORS = ["#ffffff", "#ffcfa8", "#b4c9f2", "#bfe8b0", "#d9b3ee", "#ff9d8c"].map(toRgb);
/** Number of rows from the middle of one layer to the middle of the next. */
const ROWS_PER_LAYER = 24;
/** Brightness of blocks that the player hasn't reached yet. */
const DARK_BRIGHTNESS = 0.5;

const toChannels = (color: number) => [color >> 16, (color >> 8) & 255, color & 255];

/** Returns the tint of the soil in a row. `brightness` is from 0 to 1. */
export function getSoilTint(y: number, brightness = 1): Color {
  const index = y / ROWS_PER_LAYER;
  const from = toChannels(LAYER_COLORS[Math.floor(index) % LAYER_COLORS.length]);
  const to = toChannels(LAYER_COLORS[(Math.floor(index) + 1) % LAYER_COLORS.length]);
  const fraction = index % 1;
  const [r, g, b] = from.map((part, i) => (part + (to[i] - part) * fraction) * brightness);
  return toColor(r, g, b);
}

/** Tiles of a stone, by its remaining health. */
const STONE_TILES = ["tile_stone_broken", "tile_stone_broken", "tile_stone_cracked", "tile_stone"];

function getTileName({ SlotType: type, HP, Y, Bright }: MineItem) {
  if (type === SlotType.Stone) return STONE_TILES[Math.min(HP, STONE_TILES.length - 1)];
  if (type === SlotType.Soil) return Y === 1 ? "tile_grass" : "tile_soil";
  return Bright === 1 ? "tile_blank" : "tile_dark";
}

export const getBlockImage = (cell: MineItem) => ({
  tile: MineItemPath + getTileName(cell),
  tint: getSoilTint(cell.Y, cell.Bright === 1 ? 1 : DARK_BRIGHTNESS),
});
