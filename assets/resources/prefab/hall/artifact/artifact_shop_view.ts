/*
 * Builds the shop page of the forge window: a sheet with the currency held, a countdown to the
 * refresh and the list of goods. It starts inactive because the summon view occupies the same
 * screen. The row is built once, when the module loads, and serves as the table's template.
 */
import { countdown, pill } from "#kit/bars";
import { DESIGN_SIZE, label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { bottomSheet, inner, row } from "#kit/panels";
import { fillScreen, table } from "#kit/windows";

/**
 * The list gets what remains after its top, the tabs and a margin: 900 - 92 - 92 - 12 = 704.
 * Without the tabs' share, the last rows would end up behind them.
 */
const SHEET_HEIGHT = 900;
/** Height of the window's tabs, which are below this page. */
const TABS_HEIGHT = 92;
const ROW_SIZE = { width: 672, height: 132 };
/**
 * Shared by the buy button and the "sell_out" text, so that the text appears where the button was.
 * The text lowers the height to 40 after the spread.
 */
const BUY_BUTTON_AREA = { right: 18, width: 176, height: 80 };

/**
 * "disc" and "sell_out" start hidden. The disc ends at 316 + 146 = 462, 16 before the button,
 * which starts at 672 - 18 - 176 = 478.
 */
const item = row("artifact_shop_item", ROW_SIZE, [
  node("item", { left: 20, width: 100, height: 100 }),
  label("name:lab", "", "strong", { left: 146, top: 24, width: 300, height: 40 }),
  label("limit:lab", "", "quiet", { left: 146, bottom: 22, width: 300, height: 34 }),
  button("btn_buy", "orange", "0", { ...BUY_BUTTON_AREA, icon: "", labelName: "count:lab" }),
  label("sell_out", "i18n_988", "quiet", { ...BUY_BUTTON_AREA, height: 40, active: false }),
  inner("disc", { tone: "rose", left: 316, bottom: 20, width: 146, height: 42, active: false }, [
    label("dis:lab", "", "strong", { width: 126, height: 34 }),
  ]),
]);

export default () =>
  node("artifact_shop_view", { ...DESIGN_SIZE, active: false, components: [fillScreen()] }, [
    bottomSheet("sheet", { height: SHEET_HEIGHT }, [
      pill("held", "", "0", { left: 40, top: 30, width: 190 }),
      label("refreshText", "i18n_486", "strong", {
        right: 226,
        top: 34,
        width: 250,
        height: 38,
        align: "right",
      }),
      countdown("refresh", "", { right: 28, top: 34, width: 186 }),
      table("list", item, {
        top: 92,
        width: 696,
        height: SHEET_HEIGHT - 92 - TABS_HEIGHT - 12,
        values: { spacing: 10, PaddingUp: 12 },
      }),
    ]),
  ]);
