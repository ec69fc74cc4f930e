import { label, node, part, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { itemCell } from "#kit/items";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const WIDTH = 656;
const INNER_WIDTH = WIDTH - 48;
const TARGET_AREA = { top: 66, width: INNER_WIDTH, height: 236 };
const LIST_AREA = { top: 318, width: INNER_WIDTH, height: 176 };
const BUTTON_AREA = { bottom: 34, width: 250, height: 92 };

const row = node("draw_role_legend_select_cell", { width: INNER_WIDTH - 16, height: 150 }, [
  node("content", {
    width: INNER_WIDTH - 16,
    height: 150,
    components: [part("Layout", { type: "row", spacing: 6 })],
  }),
]);

export default () =>
  popUp("draw_role_legend_selecte_window", "i18n_13453", { width: WIDTH, height: 640, ribbon: "purple" }, [
    inner("stage", { ...TARGET_AREA, tone: "violet" }),
    node("target", TARGET_AREA, [
      sprite("rays", "images/kit/rays", { x: -190, width: 230, height: 230, opacity: 160 }),
      itemCell("reward_item", { x: -190, scale: 1.4 }),
      label("name:lab", "", "heading", { x: 100, top: 34, width: 350, height: 40 }),
      node("guarantee", { x: 100, top: 84, width: 350, height: 34, components: [rowLayout(8)] }, [
        label("title:lab", "i18n_13454", "text"),
        label("count:lab", "", "strong"),
      ]),
      button("details:but", "blue", "i18n_13455", { x: 100, bottom: 28, width: 200, height: 72 }),
    ]),
    label("empty", "i18n_13460", "heading", { ...TARGET_AREA, height: TARGET_AREA.height, alignY: "middle" }),
    inner("shelf", LIST_AREA),
    table("list", row, { top: LIST_AREA.top + 13, width: INNER_WIDTH - 16, height: 150 }),
    button("cancel:but", "blue", "i18n_136", { ...BUTTON_AREA, x: -140 }),
    button("confirm:but", "green", "i18n_13458", { ...BUTTON_AREA, x: 140 }),
  ]);
