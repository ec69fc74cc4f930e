import { label, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { card } from "#kit/panels";
import { fan, PAGE_SIZE, pipFigure, skyBackdrop } from "./parts";

const BANNER_HEIGHT = 440;

export default () =>
  node("linkage86_tab2_window", PAGE_SIZE, [
    skyBackdrop("banner1", { top: 0, width: PAGE_SIZE.width, height: BANNER_HEIGHT }, [
      fan(["11061022", "11041009", "11061015"], { x: 120, y: -10, cardWidth: 150 }),
      pipFigure({ x: -180, y: -170, scale: 1.6 }),
      label("title:lab", "i18n_4012", "title", { top: 16, width: PAGE_SIZE.width - 60, height: 56 }),
    ]),
    card("banner2", { top: BANNER_HEIGHT + 14, width: PAGE_SIZE.width, height: 200 }, [
      label("text:lab", "i18n_376", "heading", { top: 14, width: 300, height: 40 }),
      node("rewards", {
        bottom: 20,
        width: PAGE_SIZE.width - 60,
        height: 112,
        components: [part("Layout", { type: "row", spacing: 16 })],
      }),
    ]),
    button("box:but", "green", "i18n_201", { bottom: 20, width: 300 }),
  ]);
