import { type Color, colorOf, rgb } from "#engine/color";
import type { MineItem } from "#scripts/entity/mine_records";
import { MineConst } from "./mine_const";

const { SlotType, MineItemPath } = MineConst;

/** The earth changes on the way down: brown, clay, slate, moss, plum, ember, and from the top again. */
const LAYERS = ["#ffffff", "#ffcfa8", "#b4c9f2", "#bfe8b0", "#d9b3ee", "#ff9d8c"].map(rgb);
/** Rows from one layer's heart to the next. */
const THICKNESS = 24;
/** How much of the light reaches what nobody has dug up to. */
const GLOOM = 0.5;

const parts = (color: number) => [color >> 16, (color >> 8) & 255, color & 255];

/** The tint of the earth in a row. */
export function earthTint(y: number, light = 1): Color {
  const place = y / THICKNESS;
  const from = parts(LAYERS[Math.floor(place) % LAYERS.length]);
  const to = parts(LAYERS[(Math.floor(place) + 1) % LAYERS.length]);
  const share = place % 1;
  const [r, g, b] = from.map((part, i) => (part + (to[i] - part) * share) * light);
  return colorOf(r, g, b);
}

/** A stone that was hit shows it. */
const STONES = ["tile_stone_broken", "tile_stone_broken", "tile_stone_cracked", "tile_stone"];

function tileOf({ SlotType: type, HP, Y, Bright }: MineItem) {
  if (type === SlotType.Stone) return STONES[Math.min(HP, STONES.length - 1)];
  if (type === SlotType.Soil) return Y === 1 ? "tile_grass" : "tile_soil";
  return Bright === 1 ? "tile_blank" : "tile_dark";
}

export const cellLook = (cell: MineItem) => ({
  tile: MineItemPath + tileOf(cell),
  tint: earthTint(cell.Y, cell.Bright === 1 ? 1 : GLOOM),
});
