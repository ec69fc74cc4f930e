import { label } from "#kit/build";
import { popUp, table } from "#kit/windows";
import { productCard } from "../cards";

const CARD_LAYOUT = { width: 608, height: 236, indent: 20, isNarrow: false };
const VISIBLE_ROWS = 3;
const GAP = 30;

const cell = () =>
  productCard(
    "draw_role_legend_shop_cell",
    CARD_LAYOUT,
    [],
    [label("time:lab", "", "quiet", { left: CARD_LAYOUT.indent + 4, top: 72, width: 380, height: 30 })],
  );

export default () =>
  popUp(
    "draw_role_legend_shop_window",
    "i18n_13552",
    { width: 656, height: 84 + VISIBLE_ROWS * (CARD_LAYOUT.height + GAP), ribbon: "purple" },
    [
      table("list", cell, {
        bottom: 40,
        width: CARD_LAYOUT.width + 8,
        height: VISIBLE_ROWS * (CARD_LAYOUT.height + GAP),
        values: { spacing: GAP },
      }),
    ],
  );
