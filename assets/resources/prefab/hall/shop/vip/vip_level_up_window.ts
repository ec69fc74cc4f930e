import { Prefab } from "#engine/prefab";
import { node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { popUp } from "#kit/windows";
import shopVipAddItem, { LINE_SIZE } from "./shop_vip_add_item";

const WIDTH = 656;
const HEIGHT = 660;

const components = [part("vip_level_up_window", { linePre: new Prefab(shopVipAddItem()) })];

export default () =>
  popUp(
    "vip_level_up_window",
    "i18n_31130001",
    { width: WIDTH, height: HEIGHT, ribbon: "purple", hideClose: true, components },
    [
      sprite("rays", "images/kit/rays", { x: 136, top: 40, width: 232, height: 232, opacity: 170 }),
      sprite("before", "", { x: -146, top: 104, width: 136, height: 106 }),
      sprite("arrow", "images/icon/arrow_right", { x: -22, top: 126, width: 62, height: 62 }),
      sprite("now", "", { x: 136, top: 84, width: 188, height: 146 }),
      node("grants", {
        top: 276,
        width: 2 * LINE_SIZE.width + 12,
        height: 4 * LINE_SIZE.height + 30,
        components: [part("Layout", { type: "row", spacing: [12, 8], wraps: true, alignX: "left" })],
      }),
      button("ok:but", "green", "i18n_27", { bottom: 34, width: 260, height: 88 }),
    ],
  );
