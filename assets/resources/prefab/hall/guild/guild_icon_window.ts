import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";
import { iconCell, iconGrid } from "./parts";

export default () =>
  popUp("guild_icon_window", "i18n_31710023", { width: 620, height: 600, ribbon: "blue" }, [
    inner("back", { y: 38, width: 560, height: 380, tone: "sky" }),
    iconGrid({ y: 38, width: 500, height: 330 }),
    iconCell("item", { active: false }),
    button("save", "green", "i18n_31710030", { y: -226, width: 300, height: 92 }),
  ]);
