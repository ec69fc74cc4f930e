import { label, nineSlice, node, sprite } from "#kit/build";
import { button, roundButton, rowLayout } from "#kit/buttons";
import { card } from "#kit/panels";
import { outlined } from "#kit/text";
import { factoryPage } from "./page";

const CELL_SIZE = { width: 676, height: 136 };
const BUTTON_AREA = { right: 18, width: 200, height: 84 };

const price = node("line", { width: BUTTON_AREA.width - 20, height: 50, components: [rowLayout(6)] }, [
  sprite("icon", "images/item/item_11021011", { width: 48, height: 48 }),
  label("price:lab", "", outlined(30)),
]);

const offerCell = card("cookie_factory_exchange_item", CELL_SIZE, [
  node("reward", { left: 18, width: 104, height: 104 }),
  label("name:lab", "", "strong", { left: 142, top: 28, width: 292, height: 38 }),
  label("limit:lab", "", "quiet", { left: 142, bottom: 28, width: 292, height: 32 }),
  button("exchange:but", "orange", "", { ...BUTTON_AREA, extra: [price] }),
  label("sold_out", "i18n_988", "heading", { ...BUTTON_AREA, height: 44, active: false }),
  nineSlice(
    "discount",
    "images/kit/ribbon_red",
    { right: 8, top: -10, width: 124, height: 40, active: false },
    [label("text:lab", "", outlined(20), { y: 3, width: 62, height: 26 })],
  ),
]);

export default () =>
  factoryPage("cookie_factory_exchange_view", ["i18n_12242", "i18n_12243"], offerCell, 12, [
    button("limit:but", "blue", "i18n_217", { x: -262, top: 180, width: 160, height: 56, size: 24 }),
    roundButton("help_btn", "info", { x: 314, top: 244, width: 58 }),
  ]);
