import { Prefab } from "#engine/prefab";
import { DESIGN_SIZE, node, part } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { ribbon } from "#kit/panels";
import { ROW_WIDTH } from "../cards";
import { vipLevels } from "./levels";
import shopVipAddItem from "./shop_vip_add_item";

/** Distance from the upper edge of the screen to the levels. */
const LEVELS_TOP = 260;

export default () =>
  node(
    "shop_vip_window",
    {
      ...DESIGN_SIZE,
      components: [part("shop_vip_window", { linePre: new Prefab(shopVipAddItem()) })],
    },
    [
      ...vipLevels(ROW_WIDTH, true).map((card) => ({ ...card, y: -LEVELS_TOP })),
      ribbon("ribbon", "i18n_31130003", { top: LEVELS_TOP - 96, width: 420, color: "purple" }),
      roundButton("btn_close", "close", { right: 18, top: LEVELS_TOP - 90 }),
    ],
  );
