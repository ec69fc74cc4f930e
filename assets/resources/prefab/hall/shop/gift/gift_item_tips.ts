import { DESIGN_SIZE, node } from "#kit/build";
import { itemBubble } from "#kit/tips";

export default () => node("gift_item_tips", DESIGN_SIZE, itemBubble());
