import { Prefab } from "#engine/prefab";
import { node, part, SCREEN } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { ribbon } from "#kit/panels";
import { ROW } from "../cards";
import { vipLevels } from "./levels";
import shopVipAddItem from "./shop_vip_add_item";

/** Distance from the upper edge of the screen to the levels. */
const ABOVE = 260;

export default () =>
  node(
    "shop_vip_window",
    {
      ...SCREEN,
      components: [part("shop_vip_window", { linePre: new Prefab(shopVipAddItem()) })],
    },
    [
      ...vipLevels(ROW, true).map((card) => ({ ...card, y: -ABOVE })),
      ribbon("ribbon", "i18n_31130003", { top: ABOVE - 96, width: 420, color: "purple" }),
      roundButton("btn_close", "close", { right: 18, top: ABOVE - 90 }),
    ],
  );
