import { node, part } from "#kit/build";
import { rewardStep, rewardStepsWindow, STEP_WIDTH } from "./reward_steps";

const cell = rewardStep("party_level_item", 316, [
  node("rewards", {
    bottom: 22,
    width: STEP_WIDTH,
    height: 84,
    components: [part("Layout", { type: "row", spacing: 4, countsScale: true })],
  }),
]);

export default () => rewardStepsWindow("party_level_window", "i18n_12476", "i18n_12481", cell);
