import { label, node, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { row } from "#kit/panels";
import { outlined } from "#kit/text";
import { ITEM_SIZE } from "./territory_farm_shop_item";

const PRICE_OPTIONS = { bottom: 12, width: 172, height: 70 };

const price = node("price", { width: PRICE_OPTIONS.width - 16, height: 44, components: [rowLayout(6)] }, [
  sprite("icon", "", { width: 42, height: 42 }),
  label("count:lab", "", outlined(28)),
]);

/** A crop that the farm shop buys. */
export default () =>
  row("territory_farm_shop_sell_item", ITEM_SIZE, [
    node("reward", { top: 20, width: 112, height: 112 }),
    label("name:lab", "", "strong", { top: 144, width: ITEM_SIZE.width - 16, height: 50, lineHeight: 26 }),
    button("sell", "green", "", { ...PRICE_OPTIONS, pays: true, extra: [price] }),
  ]);
