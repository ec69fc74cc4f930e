import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const HEIGHT = 620;
const SHELF = { y: -78, width: 500, height: 140 };

export default () =>
  popUp("free_ad_window", "i18n_31280002", { width: 620, height: HEIGHT, ribbon: "purple" }, [
    sprite("rays", "images/kit/rays", { y: 130, width: 280, height: 280, opacity: 170 }),
    sprite("card", "images/icon/ad_free", { y: 130, width: 190, height: 190 }),
    inner("shelf", { ...SHELF, tone: "violet" }),
    node("rewards", { ...SHELF, components: [part("Layout", { type: "row", spacing: 20 })] }),
    label("hint", "i18n_31280001", "text", { y: 20, width: 520, height: 34 }),
    button("buy:but", "orange", "$9.99", { bottom: 36, width: 300, height: 100 }),
  ]);
