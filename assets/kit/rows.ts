import type { NodeData } from "#engine/prefab";
import type { TextStyle } from "#engine/widgets/label";
import { label, type NodeOptions, sprite } from "./build";
import { inner, row } from "./panels";
import type { TextStyleName } from "./text";

const ICON_FOLDER = "images/icon/";

/** An icon, followed by a number that the screen sets. `x` is their left edge. */
export const iconWithNumber = (
  name: string,
  icon: string,
  style: TextStyleName | TextStyle,
  { x, y = 0, width, size = 28 }: { x: number; y?: number; width: number; size?: number },
): NodeData[] => [
  sprite(`${name}_icon`, ICON_FOLDER + icon, { x: x + size / 2, y, width: size, height: size }),
  label(name, "", style, {
    x: x + size + 5,
    y,
    anchorX: 0,
    width: width - size - 5,
    height: 1.3 * size,
    align: "left",
  }),
];

/** Medals of the first three ranks. */
export const medals = (options: NodeOptions) =>
  [1, 2, 3].map((index) =>
    sprite(`rank_num_bg${index}`, `${ICON_FOLDER}rank_${index}`, { width: 66, height: 66, ...options }),
  );

/** Backgrounds of a row. The player's own one has another color. */
export const rowBackgrounds = (size: { width: number; height: number }) => [
  row("otherBg", size),
  inner("selfBg", { ...size, tone: "leaf" }),
];
