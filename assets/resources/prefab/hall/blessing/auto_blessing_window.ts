import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const REWARDS_AREA = { y: -118, width: 500, height: 140 };

export default () =>
  popUp("auto_blessing_window", "i18n_250", { width: 620, height: 690, ribbon: "green" }, [
    sprite("rays", "images/kit/rays", { y: 176, width: 280, height: 280, opacity: 170 }),
    sprite("card", "images/icon/auto_blessing", { y: 176, width: 190, height: 190 }),
    label("effect", "i18n_31010014", "text", { y: 36, width: 520, height: 76 }),
    label("hint", "i18n_125", "heading", { y: -22, width: 520, height: 40 }),
    inner("shelf", { ...REWARDS_AREA, tone: "leaf" }),
    node("rewards", { ...REWARDS_AREA, components: [part("Layout", { type: "row", spacing: 20 })] }),
    button("buy:but", "orange", "$4.99", { bottom: 36, width: 300, height: 100 }),
  ]);
