import { node } from "#kit/build";
import { blocker } from "#kit/panels";
import { fillScreen } from "#kit/windows";

const screen = { width: 720, height: 1280 };

export default node("guide_block_input_view", { ...screen, components: [fillScreen()] }, [
  node("win_node", screen, [blocker("block_input", { width: 720, height: 2400 })]),
]);
