import { rewardWindow } from "./reward_list";

export default () => rewardWindow("draw_reward_window", "draw_button");
