import rewards from "#prefab/common/reward_show_window";

export default () => ({ ...rewards(), name: "wing_reward_show_window" });
