import { DESIGN_SIZE, node } from "#kit/build";
import { itemBubble } from "#kit/tips";

const [bubble, arrow] = itemBubble();

/** The bubble about an item, placed below its pointer. */
export default () =>
  node("seven_welfare_tips", DESIGN_SIZE, [bubble, { ...arrow, anchorY: 0.55, scaleY: -1 }]);
