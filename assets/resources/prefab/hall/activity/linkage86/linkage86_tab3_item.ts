import { label, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { card, inner } from "#kit/panels";
import { PAGE_SIZE } from "./parts";

const OFFER_SIZE = { width: PAGE_SIZE.width - 14, height: 178 };
const REWARDS_AREA = { left: 14, bottom: 16, width: 440, height: 108 };
const BUY_BUTTON_SIZE = { width: 164, height: 80 };

export default () =>
  card("linkage86_tab3_item", OFFER_SIZE, [
    label("title:lab", "", "strong", { left: 20, top: 12, width: 420, height: 36 }),
    label("limt:lab", "", "quiet", { right: 14, top: 18, width: BUY_BUTTON_SIZE.width, height: 32 }),
    inner("shelf", REWARDS_AREA),
    node("item_table", {
      ...REWARDS_AREA,
      components: [part("Layout", { type: "row", spacing: 8, countsScale: true })],
    }),
    button("buy", "orange", " ", {
      right: 14,
      bottom: 24,
      ...BUY_BUTTON_SIZE,
      size: 30,
      labelName: "money:lab",
    }),
  ]);
