import { rewardStep, rewardStepsWindow } from "./reward_steps";

export default () =>
  rewardStepsWindow(
    "party_server_level_window",
    "i18n_13652",
    "i18n_13675",
    rewardStep("party_server_level_item", 216),
  );
