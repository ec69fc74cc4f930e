import type { NodeData } from "#engine/prefab";
import { button } from "#kit/buttons";
import { reading } from "#kit/reading";
import { popUp, tabs } from "#kit/windows";

const WIDTH = 672;
const HEIGHT = 900;

/** The names of the documents are long. */
const withTwoLines = (data: NodeData): NodeData => ({
  ...data,
  height: data.name.endsWith(":lab") ? 60 : data.height,
  children: data.children?.map(withTwoLines),
});

export default () =>
  popUp("privacy_window", "i18n_558", { width: WIDTH, height: HEIGHT }, [
    withTwoLines(tabs("tabs", ["i18n_557", "i18n_558", "i18n_559"], { top: 66, tabWidth: 202 })),
    reading("board", "", { y: -16, width: WIDTH - 56, height: HEIGHT - 296 }),
    button("copy:but", "blue", "i18n_556", { bottom: 30, width: 330, height: 84 }),
  ]);
