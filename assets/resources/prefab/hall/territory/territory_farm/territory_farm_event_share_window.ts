import { messageLabel, shareWindow } from "./farm_share_parts";

export default () =>
  shareWindow("territory_farm_event_share_window", {
    height: 680,
    words: [messageLabel("water", "i18n_26000092"), messageLabel("pest", "i18n_26000093")],
    figure: "animation/farm/Hero_nongfu",
    world: ["world_chat", "blue"],
  });
