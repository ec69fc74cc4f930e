import { Prefab } from "#engine/prefab";
import { node, part } from "#kit/build";
import { ROW_WIDTH } from "../cards";
import { vipLevels } from "./levels";
import shopVipAddItem from "./shop_vip_add_item";

export default () =>
  node(
    "shop_vip_view",
    {
      width: 720,
      height: 880,
      components: [part("shop_vip_view", { linePre: new Prefab(shopVipAddItem()) })],
    },
    vipLevels(ROW_WIDTH, false),
  );
