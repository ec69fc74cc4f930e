import { node } from "#kit/build";
import { rewardWindow } from "../draw/reward_list";

export default () =>
  rewardWindow("zhtw_draw_reward_window", "zhtw_draw_button", [
    node("close_area", { width: 720, height: 2400, active: false, components: [{ type: "Button" }] }),
  ]);
