import type { NodeData } from "#engine/prefab";
import type { TextStyle } from "#engine/widgets/label";
import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { dressedGloop } from "#kit/figures";
import { inner, row } from "#kit/panels";
import { outlined, type TextStyleName, textStyles } from "#kit/text";

const ICON_FOLDER = "images/icon/";
/** Scenery of a fight: the name of its folder in `images/fighting_bg/`. */
type Scenery = "arena" | "worldboss" | "grass" | "mine" | "palace" | "valley";

/** A player's leading gloop, for "ArenaFigure" to draw. Its feet are at the node's position. */
export const figure = (name: string, options: NodeOptions = {}) =>
  node(name, { width: 140, height: 130, anchorY: 0, ...options }, [dressedGloop("role")]);

/** Size of the scenery: three images side by side, so that it fills any window. */
const BACKGROUND_SIZE = { width: 3 * 1440, height: 560 };

/** The scenery of a fight, by default the arena: sky, objects and ground. */
export const arenaBackground = (options: NodeOptions = {}, scenery: Scenery = "arena") =>
  node(
    "grounds",
    { ...BACKGROUND_SIZE, ...options },
    ["bg0", "bg1", "bg3"].map((layer) =>
      sprite(layer, `images/fighting_bg/${scenery}/${layer}`, { ...BACKGROUND_SIZE, mode: "tiled" }),
    ),
  );

/** A section of the scenery with rounded corners, behind `children`. */
export const framedScenery = (
  size: { width: number; height: number; top: number },
  children: NodeData[],
  scenery?: Scenery,
) =>
  node("stage", size, [
    node("view", { ...size, top: undefined, components: [part("Mask", { shape: "rounded", radius: 22 })] }, [
      arenaBackground({ y: 10, scale: 0.62 }, scenery),
    ]),
    ...children,
  ]);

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

const COLUMN_WIDTH = 216;
/** The steps, by rank. The first one is in the middle. */
const steps = [
  { index: 1, x: 0, height: 112 },
  { index: 2, x: -COLUMN_WIDTH, height: 92 },
  { index: 3, x: COLUMN_WIDTH, height: 78 },
];

const step = ({ index, x, height }: (typeof steps)[number]) =>
  node(`place${index}`, { x, bottom: 0, width: COLUMN_WIDTH, height: 320 }, [
    row("step", { y: -160 + height / 2 - 10, width: COLUMN_WIDTH - 8, height: height + 20 }),
    figure("figure", { y: -160 + height - 2, scale: index === 1 ? 1 : 0.9 }),
    sprite("none", `${ICON_FOLDER}question`, { y: -160 + height + 50, width: 84, height: 84, opacity: 150 }),
    sprite("medal", `${ICON_FOLDER}rank_${index}`, {
      x: -COLUMN_WIDTH / 2 + 26,
      y: -160 + height - 2,
      width: 56,
      height: 56,
    }),
    label("name:lab", "", textStyles.strong, {
      x: 16,
      y: -160 + height - 30,
      width: COLUMN_WIDTH - 66,
      height: 30,
    }),
    ...iconWithNumber("score:lab", "arena", outlined(20), {
      x: -46,
      y: -160 + height - 59,
      width: 120,
      size: 26,
    }),
  ]);

/** The best three players on their steps, 648 wide and 320 high. */
export const podium = (options: NodeOptions = {}) =>
  node("podium", { width: 3 * COLUMN_WIDTH, height: 320, ...options }, steps.map(step));
