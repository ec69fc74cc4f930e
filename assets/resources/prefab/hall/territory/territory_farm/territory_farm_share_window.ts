import { button } from "#kit/buttons";
import { badge } from "#kit/panels";
import { messageLabel, shareWindow } from "./farm_share_parts";

const platformButton = button("jump_btn3", "blue", "i18n_202", {
  y: -302,
  width: 300,
  height: 88,
  icon: "images/icon/share",
  fixed: [badge("tip", { x: 140, y: 36, width: 38, height: 38 })],
});

export default () =>
  shareWindow(
    "territory_farm_share_window",
    {
      height: 780,
      words: [messageLabel("words", "i18n_12370")],
      figure: "",
      world: ["event", "blue"],
    },
    [platformButton],
  );
