import { node, SCREEN } from "#kit/build";
import { itemBubble } from "#kit/tips";

const [bubble, arrow] = itemBubble();

export default () => node("token_reward_tips", SCREEN, [bubble, { ...arrow, anchorY: 0.55 }]);
