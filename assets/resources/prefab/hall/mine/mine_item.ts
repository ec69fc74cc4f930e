import { node, part, sprite } from "#kit/build";
import { palette } from "#kit/palette";

/** Size of a block, a little larger than its space in the grid. */
const SIZE = 94;
const whole = { width: SIZE, height: SIZE };

const block = (name: string) =>
  node(name, { ...whole, components: [part("mine_item_comp")] }, [
    node("content", whole, [
      sprite("tile:spr", "", whole),
      sprite("room:spr", "", { width: 82, height: 82, active: false }),
      sprite("shine", "images/kit/rays", { ...whole, color: palette.yellow, opacity: 130, active: false }),
      sprite("ore:spr", "", { width: 64, height: 64, active: false }),
      sprite("glint", "images/hall/mine/glint", { x: 14, y: 16, width: 44, height: 44, active: false }),
    ]),
  ]);

export const soilBlock = block("bg");
export const stoneBlock = block("stone_bg");

const mark = (name: string, color: string) =>
  sprite(name, "images/kit/chosen", { ...whole, mode: "sliced", color, active: false }, [
    sprite("tint", "images/kit/white", { width: SIZE - 12, height: SIZE - 12, color, opacity: 90 }),
  ]);

/** Marks a block that the selected tool would reach, in red if the tool can't be used there. */
export const selectFrame = node("select", whole, [mark("green", palette.green), mark("red", palette.red)]);

export default () => soilBlock;
