import { button } from "#kit/buttons";
import { popUp } from "#kit/windows";
import { joiningChoice } from "./parts";

export default () =>
  popUp("guild_condition_window", "i18n_31710024", { width: 620, height: 500, ribbon: "blue" }, [
    joiningChoice("con_layer", { y: 52, width: 560 }),
    button("save", "green", "i18n_31710030", { y: -170, width: 300, height: 92 }),
  ]);
