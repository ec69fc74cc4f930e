import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { SEED_SIZE } from "./territory_farm_seed_item";

const WIDTH = 660;
const HEIGHT = 900;
const GAP = 10;
const LIST_SIZE = { width: 3 * SEED_SIZE.width + 2 * GAP, height: 470 };

const seedRow = node("territory_farm_seed_cell", { width: LIST_SIZE.width, height: SEED_SIZE.height }, [
  node("content", {
    width: LIST_SIZE.width,
    height: SEED_SIZE.height,
    components: [part("Layout", { type: "row", spacing: GAP, alignX: "left" })],
  }),
]);

/** The player's seeds, what the selected one yields, and the button that plants it. */
export default () =>
  popUp(
    "territory_farm_seed_bag_window",
    "i18n_12368",
    { width: WIDTH, height: HEIGHT, ribbon: "green", panelName: "windowNode", closeName: "btn_close" },
    [
      node("bottom_content", { top: 66, width: LIST_SIZE.width + 16, height: LIST_SIZE.height + 16 }, [
        inner("board", { width: LIST_SIZE.width + 24, height: LIST_SIZE.height + 16 }),
        table("common_table_view", seedRow, { ...LIST_SIZE, values: { spacing: GAP } }),
      ]),
      node("no_data", { top: 170, width: 520, height: 260 }, [
        sprite("picture", "images/icon/seeds", { y: 50, width: 130, height: 130, opacity: 160 }),
        label("text", "i18n_31830006", "quiet", { y: -66, width: 480, height: 70, lineHeight: 32 }),
      ]),
      inner("yield", { bottom: 142, width: LIST_SIZE.width + 24, height: 150, tone: "leaf" }, [
        sprite("basket", "images/icon/harvest", { left: 16, width: 104, height: 104 }),
        node("income", {
          right: 12,
          width: 430,
          height: 110,
          components: [part("Layout", { type: "row", spacing: 8, alignX: "left", countsScale: true })],
        }),
      ]),
      button("btn_grow", "green", "i18n_31830005", { bottom: 34, width: 320, height: 92, pays: true }),
    ],
  );
