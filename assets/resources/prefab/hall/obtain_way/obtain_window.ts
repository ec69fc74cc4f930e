import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { panel, row } from "#kit/panels";
import { ROW_WIDTH as CARD } from "../shop/cards";

const WIDTH = 690;
const ROW_WIDTH = 630;

/** Shows how to get an item, on a panel as high as its content. */
export default () =>
  node("obtain_window", DESIGN_SIZE, [
    panel(
      "layout",
      {
        width: WIDTH,
        height: 560,
        components: [
          part("Layout", {
            type: "column",
            spacing: 18,
            padding: [30, 26, 30, 38],
            fits: true,
            countsScale: true,
          }),
        ],
      },
      [
        node("top", { width: ROW_WIDTH, height: 170 }, [
          sprite("light", "images/common/glow", { width: 220, height: 220, color: palette.yellow }),
          sprite("icon", "", { width: 120, height: 120 }),
        ]),
        label("des", "", "text", { width: ROW_WIDTH - 40, lineHeight: 34, overflow: "grow" }),
        node("func_item", { width: ROW_WIDTH, height: 112 }, [
          row("bg", { x: -ROW_WIDTH / 2, anchorX: 0, width: 460, height: 112 }),
          sprite("func_icon", "", { left: 18, width: 84, height: 84 }),
          label("func_des", "", "strong", { left: 116, width: 326, height: 84 }),
          goButton("btn_go", { right: 0, width: 154, height: 84 }),
        ]),
        // Scale the shop's cards down, because they are as wide as the screen. Leave space at the top for
        // their ribbons, which extend above them.
        node("list", {
          width: CARD,
          height: 300,
          scale: ROW_WIDTH / CARD,
          components: [part("Layout", { type: "column", padding: [0, 20, 0, 0], fits: true })],
        }),
        button("btn_close", "blue", "i18n_699", { width: 240, height: 84 }),
      ],
    ),
  ]);
