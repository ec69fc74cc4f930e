import { type NodeData, ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, panel, ribbon, row } from "#kit/panels";
import { textStyles } from "#kit/text";
import { choices } from "#kit/toggles";
import { table } from "#kit/windows";
import neighborItem, { ROW_SIZE } from "./territory_neighbor_item";
import { DISH_IMAGES } from "./territory_parts";

const WIDTH = 688;
const HEIGHT = 1120;
const TOP = HEIGHT / 2;
const FILTER_SIZE = { width: 150, height: 92 };
const LIST_SIZE = { width: ROW_SIZE.width + 8, height: HEIGHT - 278 };

const filterTypes = [
  { text: "i18n_13172", picture: "images/icon/barbecue" },
  ...DISH_IMAGES.map((picture, index) => ({ text: `i18n_${13184 + index}`, picture })),
];

/** A filter for one size of barbecue, or for all. */
const filter = ({ text, picture }: (typeof filterTypes)[number], type: number): NodeData =>
  row(
    `Toggle${type}`,
    {
      ...FILTER_SIZE,
      components: [part("Toggle", { mark: ref("mark"), isChecked: type === 0, pressScale: 0.96 })],
    },
    [
      nineSlice("mark", "images/kit/chosen", FILTER_SIZE),
      sprite("picture", picture, { y: 19, width: type ? 54 : 38, height: 38 }),
      // High enough for a second line above the frame of the chosen filter.
      label("text:lab", text, textStyles.label, {
        y: -16,
        width: FILTER_SIZE.width - 28,
        height: 36,
        lineHeight: 18,
      }),
    ],
  );

/** The players whose camps can be visited. */
export default () =>
  node("territory_neighbor_window", DESIGN_SIZE, [
    panel("board", { width: WIDTH, height: HEIGHT }),
    ribbon("ribbon", "i18n_420", { y: TOP + 2, width: 440, color: "blue" }),
    choices("toggleGroup", ["i18n_422", "i18n_141", "i18n_423"], { y: TOP - 88, width: LIST_SIZE.width }),
    node("filterbg", { y: TOP - 174, width: LIST_SIZE.width, height: FILTER_SIZE.height }, [
      node(
        "filter",
        {
          width: LIST_SIZE.width,
          height: FILTER_SIZE.height,
          components: [part("ToggleContainer"), part("Layout", { type: "row", spacing: 9 })],
        },
        filterTypes.map(filter),
      ),
    ]),
    inner("field", { y: -112, width: LIST_SIZE.width + 12, height: LIST_SIZE.height + 10 }),
    table("common_table_view", neighborItem, { y: -112, ...LIST_SIZE, values: { spacing: 8 } }),
    node("none", { y: -80, width: 460, height: 240, active: false }, [
      sprite("picture", "images/icon/neighbors", { y: 40, width: 150, height: 150, opacity: 150 }),
      label("text", "i18n_421", textStyles.quiet, { y: -66, width: 460, height: 40 }),
    ]),
    roundButton("close", "close", { x: WIDTH / 2 - 22, y: TOP - 22 }),
  ]);
