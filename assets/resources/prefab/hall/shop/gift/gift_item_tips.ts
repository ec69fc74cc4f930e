import { node } from "#kit/build";
import { itemBubble } from "#kit/tips";

export default () => node("gift_item_tips", { width: 720, height: 1280 }, itemBubble());
