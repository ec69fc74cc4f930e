import { countdown, pill } from "#kit/bars";
import { label, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp, table, tabs } from "#kit/windows";
import { ITEM_SIZE } from "./territory_farm_shop_item";

const WIDTH = 690;
const HEIGHT = 1060;
const GAP = 10;
const LIST_SIZE = { width: 3 * ITEM_SIZE.width + 2 * GAP, height: HEIGHT - 256 };
const LIST_OPTIONS = { bottom: 46, ...LIST_SIZE };

const itemRow = (name: string) =>
  node(name, { width: LIST_SIZE.width, height: ITEM_SIZE.height }, [
    node("content", {
      width: LIST_SIZE.width,
      height: ITEM_SIZE.height,
      components: [part("Layout", { type: "row", spacing: GAP, alignX: "left" })],
    }),
  ]);

const currencyPill = (name: string, x: number) =>
  pill(name, "", "", {
    x,
    top: 72,
    width: 172,
    iconName: "icon",
    labelName: "g_coin",
    components: [pressable()],
  });

const timer = countdown("timer", "", { x: 222, top: 90, width: 178, labelName: "time" }, [
  label("title", "i18n_486", "label", { y: 32, width: 190, height: 28 }),
]);

/** Sells seeds and other items for the currency that it pays for crops. */
export default () =>
  popUp(
    "territory_farm_shop_window",
    "i18n_25000126",
    { width: WIDTH, height: HEIGHT, ribbon: "green", panelName: "windowNode", closeName: "btn_close" },
    [
      currencyPill("coin_bg", -226),
      currencyPill("coin_bg_2", -38),
      timer,
      tabs("toggleGroup", ["i18n_13406", "i18n_13407"], { top: 134, tabWidth: 230 }),
      inner("board", { bottom: 36, width: LIST_SIZE.width + 20, height: LIST_SIZE.height + 20 }),
      table("list", itemRow("territory_farm_shop_cell"), { ...LIST_OPTIONS, values: { spacing: GAP } }),
      table("list_sell", itemRow("territory_farm_shop_sell_cell"), {
        ...LIST_OPTIONS,
        active: false,
        values: { spacing: GAP },
      }),
      node("no_sell", { y: -40, width: 460, height: 240, active: false }, [
        sprite("picture", "images/icon/harvest", { y: 40, width: 130, height: 130, opacity: 150 }),
        label("text", "i18n_13640", "quiet", { y: -66, width: 460, height: 40 }),
      ]),
    ],
  );
