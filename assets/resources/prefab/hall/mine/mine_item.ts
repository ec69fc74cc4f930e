import { node, part, sprite } from "#kit/build";
import { palette } from "#kit/palette";

/** Size of a block, a little larger than its space in the grid. */
const BLOCK_WIDTH = 94;
const fullSize = { width: BLOCK_WIDTH, height: BLOCK_WIDTH };

const block = (name: string) =>
  node(name, { ...fullSize, components: [part("mine_item_comp")] }, [
    node("content", fullSize, [
      sprite("tile:spr", "", fullSize),
      sprite("room:spr", "", { width: 82, height: 82, active: false }),
      sprite("shine", "images/kit/rays", { ...fullSize, color: palette.yellow, opacity: 130, active: false }),
      sprite("ore:spr", "", { width: 64, height: 64, active: false }),
      sprite("glint", "images/hall/mine/glint", { x: 14, y: 16, width: 44, height: 44, active: false }),
    ]),
  ]);

export const soilBlock = block("bg");
export const stoneBlock = block("stone_bg");

const areaMarker = (name: string, color: string) =>
  sprite(name, "images/kit/chosen", { ...fullSize, mode: "sliced", color, active: false }, [
    sprite("tint", "images/kit/white", {
      width: BLOCK_WIDTH - 12,
      height: BLOCK_WIDTH - 12,
      color,
      opacity: 90,
    }),
  ]);

/** Marks a block that the selected tool would reach, in red if the tool can't be used there. */
export const selectFrame = node("select", fullSize, [
  areaMarker("green", palette.green),
  areaMarker("red", palette.red),
]);

export default () => soilBlock;
