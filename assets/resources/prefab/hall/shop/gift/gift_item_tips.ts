import { node, SCREEN } from "#kit/build";
import { itemBubble } from "#kit/tips";

export default () => node("gift_item_tips", SCREEN, itemBubble());
