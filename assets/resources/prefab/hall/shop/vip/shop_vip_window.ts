import { Prefab } from "#engine/prefab";
import { node, part } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { ribbon } from "#kit/panels";
import { ROW } from "../cards";
import { vipLevels } from "./levels";
import shopVipAddItem from "./shop_vip_add_item";

const HEIGHT = 960;

export default () =>
  node(
    "shop_vip_window",
    {
      width: 720,
      height: HEIGHT,
      components: [part("shop_vip_window", { linePre: new Prefab(shopVipAddItem()) })],
    },
    [
      ...vipLevels(ROW, true).map((part) => ({ ...part, y: (part.y ?? 0) - 60 })),
      ribbon("ribbon", "i18n_31130003", { top: -56, width: 420, color: "purple" }),
      roundButton("btn_close", "close", { right: 16, top: -46 }),
    ],
  );
