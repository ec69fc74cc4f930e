import { counter } from "#kit/bars";
import { label, node, part } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 920;
const ROW_WIDTH = WIDTH - 56;
const BOARD_SIZE = { width: ROW_WIDTH, height: HEIGHT - 300 };

const item = row("common_shop_item", { width: ROW_WIDTH - 24, height: 178 }, [
  label("name:lab", "", "strong", { left: 20, top: 12, width: 340 }),
  label("limit:lab", "", "quiet", { right: 16, top: 14, width: 178 }),
  node("rewards", {
    left: 16,
    bottom: 16,
    width: 370,
    height: 96,
    components: [part("Layout", { type: "row", spacing: 8, alignX: "left", countsScale: true })],
  }),
  button("buy:but", "orange", "$0.99", { right: 16, bottom: 22, width: 178, height: 84 }),
]);

export default () =>
  popUp("common_shop_window", "i18n_175", { width: WIDTH, height: HEIGHT }, [
    counter("held", { top: 58, width: 210 }),
    inner("board", { ...BOARD_SIZE, top: 116 }, [
      table("list", item, { width: ROW_WIDTH - 12, height: BOARD_SIZE.height - 16 }),
    ]),
    inner("task", { tone: "sky", width: ROW_WIDTH, height: 124, bottom: 32 }, [
      label("title:lab", "", "heading", { left: 24, top: 18, width: 350 }),
      label("desc:lab", "", "text", { left: 24, top: 56, width: 372, height: 56 }),
      goButton("go:but", { right: 20, width: 164, height: 84 }),
    ]),
  ]);
