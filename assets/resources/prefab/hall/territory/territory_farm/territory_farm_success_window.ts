import { DESIGN_SIZE, node, part, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";

const WIDTH = 600;
const HEIGHT = 560;

export default () =>
  node("territory_farm_success_window", DESIGN_SIZE, [
    panel("windowNode", { width: WIDTH, height: HEIGHT }, [
      inner("field", { top: 48, width: WIDTH - 60, height: 210, tone: "leaf" }),
      sprite("plot", "images/farm/plot_ploughed", { top: 152, width: 240, height: 100 }),
      skeleton("farmer", "animation/farm/Hero_nongfu", { y: 40, animation: "stand" }),
      node("rewards", {
        y: -82,
        width: WIDTH - 60,
        height: 120,
        components: [part("Layout", { type: "row", spacing: 16 })],
      }),
      button("btn_ok", "green", "i18n_27", { bottom: 34, width: 260, height: 88 }),
      ribbon("ribbon", "", { y: HEIGHT / 2 + 2, width: 540, color: "green", labelName: "title" }),
    ]),
  ]);
