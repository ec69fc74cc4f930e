import { label, nineSlice, node, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { row } from "#kit/panels";
import { outlined } from "#kit/text";

export const ITEM_SIZE = { width: 196, height: 282 };

const PRICE_OPTIONS = { bottom: 12, width: 172, height: 70 };

const price = node("price", { width: PRICE_OPTIONS.width - 16, height: 44, components: [rowLayout(6)] }, [
  sprite("icon", "", { width: 42, height: 42 }),
  label("count:lab", "", outlined(28)),
]);

/** An item of the farm shop. */
export default () =>
  row("territory_farm_shop_item", ITEM_SIZE, [
    node("reward", { top: 14, width: 112, height: 112 }),
    label("name:lab", "", "label", { top: 130, width: ITEM_SIZE.width - 16, height: 44, lineHeight: 22 }),
    label("limit:lab", "", "quiet", { bottom: 84, width: ITEM_SIZE.width - 20, height: 28 }),
    button("buy", "orange", "", { ...PRICE_OPTIONS, extra: [price] }),
    label("sold_out", "i18n_988", "heading", { ...PRICE_OPTIONS, bottom: 26, height: 42, active: false }),
    node("disc", { x: -50, top: 4, width: 90, height: 44, active: false }, [
      nineSlice("back", "images/kit/level_tag", { width: 90, height: 40 }),
      label("dis:lab", "", outlined(24), { width: 80, height: 34 }),
    ]),
  ]);
