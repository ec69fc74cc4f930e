import { node, SCREEN } from "#kit/build";
import { itemBubble } from "#kit/tips";

/** Nothing is in these things, and there is no more to tell of them. */
const SPARE = ["item_view", "btnDetails"];

export default () => {
  const [bubble, arrow] = itemBubble();
  const children = bubble.children?.filter(({ name }) => !SPARE.includes(name));
  return node("gvg_item_tips", SCREEN, [{ ...bubble, children }, arrow]);
};
