import { label, part } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { selectWindow } from "./select_reward_window";

const ROW_HEIGHT = 90;
/**
 * Distance of the selected number of boxes from the window's lower edge. It leaves space for the buttons
 * below.
 */
const BOTTOM_MARGIN = 160;

const step = (name: string, picture: "minus" | "plus", x: number) =>
  roundButton(name, picture, {
    x,
    bottom: BOTTOM_MARGIN + 4,
    width: 64,
    components: [part("touch_count_node")],
  });

export default () =>
  selectWindow("open_boxes_window", ROW_HEIGHT, [
    step("less", "minus", -216),
    label("count:lab", "", "heading", { x: -92, bottom: BOTTOM_MARGIN, width: 160, height: 72 }),
    step("more", "plus", 32),
    button("max:but", "blue", "i18n_31070002", {
      x: 176,
      bottom: BOTTOM_MARGIN,
      width: 150,
      height: 72,
      size: 28,
    }),
  ]);
