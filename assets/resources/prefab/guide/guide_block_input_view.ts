import { DESIGN_SIZE, node } from "#kit/build";
import { blocker } from "#kit/panels";
import { fillScreen } from "#kit/windows";

export default node("guide_block_input_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
  node("win_node", DESIGN_SIZE, [blocker("block_input", { width: 720, height: 2400 })]),
]);
