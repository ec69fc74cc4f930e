import { DESIGN_SIZE, node } from "#kit/build";
import { itemBubble } from "#kit/tips";

const [bubble, arrow] = itemBubble();

export default () => node("token_reward_tips", DESIGN_SIZE, [bubble, { ...arrow, anchorY: 0.55 }]);
