import { label, node, part, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { card } from "#kit/panels";
import { outlined } from "#kit/text";

export const CARD_SIZE = { width: 216, height: 292 };

const BUY_BUTTON_AREA = { bottom: 14, width: 186, height: 72 };

const price = node(
  "price_bg",
  { width: BUY_BUTTON_AREA.width - 20, height: 44, components: [rowLayout(6)] },
  [sprite("cost:spr", "", { width: 44, height: 44 }), label("price:lab", "", outlined(28))],
);

export default () =>
  card("cele_shop_item", CARD_SIZE, [
    node("reward", { top: 16, width: 112, height: 112 }),
    label("num:lab", "", "strong", { top: 130, width: 180, height: 34 }),
    node("limit_bg", { bottom: 90, width: 196, height: 32 }, [
      node("layout", { width: 196, height: 32, components: [part("Layout", { type: "row", spacing: 8 })] }, [
        label("limit:lab", "", "quiet"),
        label("num:lab", "", "quiet"),
      ]),
    ]),
    button("btn_buy", "orange", "", { ...BUY_BUTTON_AREA, extra: [price] }),
    label("sell_out", "i18n_988", "heading", { ...BUY_BUTTON_AREA, height: 44, bottom: 34, active: false }),
  ]);
