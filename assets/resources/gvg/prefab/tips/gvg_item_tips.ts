import { node, SCREEN } from "#kit/build";
import { itemBubble } from "#kit/tips";

/** Nodes that these items don't need, because they contain nothing and have no further details. */
const SPARE = ["item_view", "btnDetails"];

export default () => {
  const [bubble, arrow] = itemBubble();
  const children = bubble.children?.filter(({ name }) => !SPARE.includes(name));
  return node("gvg_item_tips", SCREEN, [{ ...bubble, children }, arrow]);
};
