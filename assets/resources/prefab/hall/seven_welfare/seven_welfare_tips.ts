import { node } from "#kit/build";
import { itemBubble } from "#kit/tips";

const [bubble, arrow] = itemBubble();

/** The bubble hangs below its pointer. */
export default () =>
  node("seven_welfare_tips", { width: 720, height: 1280 }, [bubble, { ...arrow, anchorY: 0.55, scaleY: -1 }]);
