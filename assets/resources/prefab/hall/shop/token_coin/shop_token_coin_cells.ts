import { Prefab } from "#engine/prefab";
import { node, part } from "#kit/build";
import { ROW_WIDTH } from "../cards";
import shopTokenCoinItem from "./shop_token_coin_item";

export default () =>
  node("shop_token_coin_cells", {
    width: ROW_WIDTH,
    height: 880,
    components: [
      part("shop_token_coin_cells", { itemPre: new Prefab(shopTokenCoinItem()) }),
      part("Layout", { type: "row", spacing: [6, 10], wraps: true }),
    ],
  });
