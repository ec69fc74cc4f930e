import { node } from "#kit/build";
import { itemBubble } from "#kit/tips";

const [bubble, arrow] = itemBubble();

export default () =>
  node("token_reward_tips", { width: 720, height: 1280 }, [bubble, { ...arrow, anchorY: 0.55 }]);
