import { DESIGN_SIZE, node } from "#kit/build";
import { itemBubble } from "#kit/tips";

/**
 * Nodes of the bubble to leave out: the items of the guild war contain nothing and have no further details.
 */
const UNUSED_NODES = ["item_view", "btnDetails"];

export default () => {
  const [bubble, arrow] = itemBubble();
  const children = bubble.children?.filter(({ name }) => !UNUSED_NODES.includes(name));
  return node("gvg_item_tips", DESIGN_SIZE, [{ ...bubble, children }, arrow]);
};
