import { button } from "#kit/buttons";
import { popUp, table } from "#kit/windows";
import selectCell from "./cuju_reward_select_cell";

export default () =>
  popUp("cuju_reward_select_window", "i18n_177", { width: 696, height: 1010, ribbon: "purple" }, [
    table("list", selectCell, { top: 60, width: 640, height: 800, values: { spacing: 10 } }),
    button("confirm:but", "green", "i18n_176", { bottom: 32, width: 300, height: 96 }),
  ]);
