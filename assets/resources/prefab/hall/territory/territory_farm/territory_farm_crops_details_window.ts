import { label, type NodeOptions, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { button, roundButton, rowLayout } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp, table } from "#kit/windows";
import { FARM_FOLDER } from "./farm_parts";

const WIDTH = 640;
const HEIGHT = 1000;
const INNER_WIDTH = WIDTH - 60;
const LIST_SIZE = { width: INNER_WIDTH - 16, height: 336 };

const outputCell = node("item", { width: 92, height: 92 }, [
  sprite("quality", "images/item/quality_1", { width: 92, height: 92 }),
  sprite("item_icon", "", { y: 2, width: 70, height: 70 }),
  label("num", "", "brightTiny", { x: -2, y: -32, width: 84, height: 26, align: "right" }),
]);

const logRow = row("territory_farm_crops_details_item", { width: LIST_SIZE.width, height: 78 }, [
  sprite("icon", "", { left: 14, width: 56, height: 56 }),
  label("what", "", "strong", { left: 91, y: 14, width: 290, height: 30 }),
  label("who", "", "label", { left: 91, y: -16, width: 290, height: 26 }),
  label("time", "", "quiet", { right: 16, width: 130, height: 28, align: "right" }),
]);

/** A player who is tending or stealing the crop, with the remaining time. */
const worker = (name: string, iconPath: string) =>
  row(name, { y: 88, width: INNER_WIDTH - 40, height: 96, active: false }, [
    node("head", { left: 16, width: 74, height: 74 }),
    sprite("icon", iconPath, { x: -140, width: 58, height: 58 }),
    label("ing", name === "steal_mark" ? "i18n_31830002" : "", "strong", {
      left: 170,
      width: 200,
      height: 40,
    }),
    label("time", "", "strong", { right: 20, width: 130, height: 36, align: "right" }),
  ]);

const careMarks = node(
  "lockNode",
  { y: 88, width: INNER_WIDTH - 40, height: 70, active: false, components: [rowLayout(14)] },
  [
    ...[0, 1, 2, 3, 4, 5, 6, 7].map((mark) =>
      sprite(`info_lock_mark_bug${mark}`, `${FARM_FOLDER}drop`, { width: 48, height: 48 }),
    ),
  ],
);

const timedLine = (title: string, name: string) =>
  node("line", { width: 290, height: 60, components: [part("Layout", { type: "column", spacing: -2 })] }, [
    label(title, "i18n_31830001", outlined(32), { width: 280, height: 40 }),
    label(name, "", outlined(22), { width: 200, height: 28 }),
  ]);

const ACTION_BUTTON_OPTIONS: NodeOptions = { y: -78, width: 330, height: 96, active: false };

/** A crop on a plot: its yield, what has happened to it, and what the player can do for it. */
export default () =>
  popUp(
    "territory_farm_crops_details_window",
    "",
    { width: WIDTH, height: HEIGHT, panelName: "windowNode", closeName: "close" },
    [
      inner("field", { top: 36, width: INNER_WIDTH, height: 130, tone: "leaf" }),
      node("crops", { top: 46, width: INNER_WIDTH - 30, height: 110 }, [
        sprite("quality", "images/item/quality_1", { left: 0, width: 106, height: 106 }),
        sprite("icon", "", { left: 12, width: 82, height: 82 }),
        label("name", "", "heading", { left: 124, width: 270, height: 44 }),
        sprite("plot", `${FARM_FOLDER}plot_wet`, { right: 4, bottom: -2, width: 132, height: 62 }),
        skeleton("figure", "", { x: 205, y: -26, scale: 0.62 }),
      ]),
      node("mid", { top: 180, width: INNER_WIDTH, height: 124 }, [
        sprite("basket", "images/icon/harvest", { left: 8, width: 92, height: 92 }),
        node(
          "item_view",
          {
            right: 0,
            width: INNER_WIDTH - 116,
            height: 100,
            components: [part("Layout", { type: "row", spacing: 12, alignX: "left" })],
          },
          [outputCell],
        ),
      ]),
      inner("diary", { top: 316, width: INNER_WIDTH, height: LIST_SIZE.height + 18 }),
      table("common_table_view", logRow, { top: 325, ...LIST_SIZE, values: { spacing: 6 } }),
      label("quiet", "i18n_31830008", "quiet", { top: 440, width: 460, height: 40 }),
      node("bottom", { bottom: 14, width: INNER_WIDTH, height: 300 }, [
        careMarks,
        worker("help_mark", "images/icon/water"),
        worker("steal_mark", "images/icon/steal"),
        node("layout", { y: 6, width: INNER_WIDTH, height: 64, components: [rowLayout(24)] }, [
          nineSlice("growth_btn", "images/kit/pill", { width: 190, height: 48 }, [
            sprite("clock", "images/icon/clock", { left: -4, width: 50, height: 50 }),
            label("time", "", "bright", { x: 18, width: 130, height: 36 }),
          ]),
          roundButton("share_btn", "blue", { width: 62, icon: "images/icon/share" }),
        ]),
        button("pest_and_water_btn", "blue", "", {
          ...ACTION_BUTTON_OPTIONS,
          extra: [timedLine("event", "time")],
        }),
        button("steal", "orange", "", { ...ACTION_BUTTON_OPTIONS, extra: [timedLine("title", "time")] }),
        button("get_turn", "green", "i18n_13393", ACTION_BUTTON_OPTIONS),
      ]),
    ],
  );
