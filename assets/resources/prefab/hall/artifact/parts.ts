import { label, type NodeOptions, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE_SIZE, TILE_WIDTH } from "#kit/items";
import { palette } from "#kit/palette";
import { type InnerTone, inner } from "#kit/panels";
import { flat, outlined } from "#kit/text";

const STAR_COUNT = 5;
const STAR_WIDTH = 20;

const levelTag = nineSlice(
  "tag",
  "images/kit/level_tag",
  { x: 30, y: 42, width: 52, height: 32, active: false },
  [label("level:lab", "", outlined(22), { y: 1, width: 46, height: 28 })],
);

/** A ring on its tile, for "artifact_face" to fill. */
export const artifactFace = (name: string, options: NodeOptions = {}, level = levelTag) =>
  node(name, { ...TILE_SIZE, ...options }, [
    sprite("quality:spr", "images/item/quality_1", TILE_SIZE),
    sprite("icon:spr", "", { width: 70, height: 70, y: 6 }),
    sprite("frame", "images/artifact/frame_normal", { ...TILE_SIZE, active: false }),
    node(
      "star",
      { y: -41, width: STAR_COUNT * STAR_WIDTH, height: STAR_WIDTH },
      Array.from({ length: STAR_COUNT }, (_, index) =>
        sprite(`star${index + 1}`, "images/star/star_1", {
          x: (index - (STAR_COUNT - 1) / 2) * (STAR_WIDTH - 2),
          width: STAR_WIDTH,
          height: STAR_WIDTH,
        }),
      ),
    ),
    level,
  ]);

/** A ring in a list, with a halo while it is selected. */
export const selectableFace = [
  artifactFace("face"),
  nineSlice("select", "images/kit/chosen", {
    width: TILE_WIDTH + 10,
    height: TILE_WIDTH + 10,
    active: false,
  }),
];

export const tapArea = node("btn", { ...TILE_SIZE, components: [pressable()] });

/**
 * Widths and height of the boards with a ring's effects. "take" is for all gloops, and "battle" for the
 * wearer, whose properties have longer names.
 */
export const EFFECTS_SIZE = { take: 240, battle: 368, height: 204 };
const PADDING = 28;
const ROW_HEIGHT = 33;

/** A property with its value, and what the next level adds. "artifact_awake_add_item" arranges them. */
const propertyRow = (index: number, width: number) =>
  node(`row${index + 1}`, { width, height: ROW_HEIGHT, top: 62 + index * ROW_HEIGHT, active: false }, [
    label("name:lab", "", flat(20, palette.text), { left: 0, width: 128, height: ROW_HEIGHT }),
    label("value:lab", "", flat(20, palette.text, 700), { width: 76, height: 28, align: "right" }),
    label("added:lab", "", flat(19, palette.gain, 700), { right: 0, width: 66, height: 28, align: "right" }),
    nineSlice("new", "images/kit/level_tag", { width: 54, height: 26, active: false }, [
      label("text:lab", "i18n_31160002", outlined(18), { y: 1, width: 50, height: 22 }),
    ]),
  ]);

/** The effects of a ring, for "artifact_effects" to fill. */
const effectsBoard = (
  name: "take" | "battle",
  tone: InnerTone,
  title: string,
  hint: string,
  options: NodeOptions,
) => {
  const board = { width: EFFECTS_SIZE[name], height: EFFECTS_SIZE.height };
  const width = board.width - PADDING;
  return inner(name, { tone, ...board, ...options }, [
    label("title:lab", title, flat(21, palette.text, 700), { top: 10, width, height: hint ? 28 : 50 }),
    label("hint:lab", hint, flat(20, palette.quiet), { top: 36, width, height: 24 }),
    ...Array.from({ length: 4 }, (_, index) => propertyRow(index, width)),
    label("none", "i18n_498", "quiet", { y: -16, width, active: false }),
  ]);
};

/** Both boards with effects, side by side. */
export const effectsBoards = (width: number, top: number) => [
  effectsBoard("take", "sand", "i18n_490", "", { x: (EFFECTS_SIZE.take - width) / 2, top }),
  effectsBoard("battle", "leaf", "i18n_496", "i18n_497", { x: (width - EFFECTS_SIZE.battle) / 2, top }),
];
