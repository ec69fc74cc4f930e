import { label, node, sprite } from "#kit/build";
import { outlined } from "#kit/text";

/** Distance between two numbers on the board. */
export const CELL_STEP = 92;

/** A number on the board. */
export const figure = (name: string, x = 0, y = 0) =>
  node(name, { x, y, width: CELL_STEP, height: CELL_STEP }, [
    sprite("num_light", "images/common/glow", {
      width: CELL_STEP,
      height: CELL_STEP,
      opacity: 150,
      active: false,
    }),
    label("num:lab", "", outlined(40), { y: 4, width: CELL_STEP - 16, height: 52 }),
  ]);

export default () => figure("bingo_figure_item");
