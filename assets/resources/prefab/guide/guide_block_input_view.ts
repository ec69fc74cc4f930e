import { node, SCREEN } from "#kit/build";
import { blocker } from "#kit/panels";
import { fillScreen } from "#kit/windows";

export default node("guide_block_input_view", { ...SCREEN, components: [fillScreen()] }, [
  node("win_node", SCREEN, [blocker("block_input", { width: 720, height: 2400 })]),
]);
