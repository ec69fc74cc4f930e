import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";
import { choices } from "#kit/toggles";
import { table } from "#kit/windows";
import { passButton } from "./parts";

const WIDTH = 648;
const HEIGHT = 862;
const INNER_WIDTH = WIDTH - 52;
const LIST_SIZE = { width: INNER_WIDTH - 20, height: 274 };

const BENEFITS = [
  { icon: "upgrade", text: "i18n_185" },
  { icon: "gift", text: "i18n_186" },
  { icon: "task", text: "i18n_187" },
];

const benefitLine = ({ icon, text }: (typeof BENEFITS)[number], index: number) =>
  node(`gain${index + 1}`, { top: 10 + index * 52, width: INNER_WIDTH - 20, height: 50 }, [
    sprite("icon", `images/icon/${icon}`, { left: 6, width: 46, height: 46 }),
    label("text:lab", text, "text", { left: 64, width: INNER_WIDTH - 96, height: 36 }),
  ]);

const listCell = node("battlepass_buy_pop_cell", { width: LIST_SIZE.width, height: 112 }, [
  node("content", {
    width: LIST_SIZE.width,
    height: 112,
    components: [part("Layout", { type: "row", spacing: 3, alignX: "left" })],
  }),
]);

export default () =>
  node("battlepass_buy_pop_window", DESIGN_SIZE, [
    panel("ui", { width: WIDTH, height: HEIGHT }, [
      choices("toggleGroup", ["i18n_180", "i18n_8000166"], { top: 60, width: INNER_WIDTH }),
      inner("gains", { top: 134, width: INNER_WIDTH, height: 172, tone: "peach" }, BENEFITS.map(benefitLine)),
      label("season:lab", "i18n_184", "heading", { top: 318, width: INNER_WIDTH, height: 42 }),
      inner("shelf", { top: 366, width: INNER_WIDTH, height: LIST_SIZE.height + 20 }),
      node("content_node", { top: 376, ...LIST_SIZE }, [
        table("common_table_view", listCell, { ...LIST_SIZE, values: { spacing: 6 } }),
      ]),
      passButton("buyPass:but", { bottom: 36, width: 320, height: 108 }, [
        { name: "price:lab", text: "", size: 40, y: 5 },
      ]),
      ribbon("gift_title", "", { y: HEIGHT / 2 + 2, width: 440, color: "orange", labelName: "price:lab" }),
      roundButton("close:but", "close", { x: WIDTH / 2 - 22, y: HEIGHT / 2 - 22 }),
    ]),
  ]);
