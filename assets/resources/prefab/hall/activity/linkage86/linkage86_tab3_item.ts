import { label, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { card, inner } from "#kit/panels";
import { PAGE } from "./parts";

const OFFER = { width: PAGE.width - 14, height: 178 };
const SHELF = { left: 14, bottom: 16, width: 440, height: 108 };
const BUY_BUTTON = { width: 164, height: 80 };

export default () =>
  card("linkage86_tab3_item", OFFER, [
    label("title:lab", "", "strong", { left: 20, top: 12, width: 420, height: 36 }),
    label("limt:lab", "", "quiet", { right: 14, top: 18, width: BUY_BUTTON.width, height: 32 }),
    inner("shelf", SHELF),
    node("item_table", {
      ...SHELF,
      components: [part("Layout", { type: "row", spacing: 8, countsScale: true })],
    }),
    button("buy", "orange", " ", { right: 14, bottom: 24, ...BUY_BUTTON, size: 30, labelName: "money:lab" }),
  ]);
