import { label, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const INNER_WIDTH = WIDTH - 56;

export default () =>
  popUp("first_recharge_window", "i18n_25000090", { width: WIDTH, height: 830 }, [
    inner("stage", { top: 62, width: INNER_WIDTH, height: 360, tone: "sky" }, [
      sprite("rays", "images/kit/rays", { width: 340, height: 340 }),
    ]),
    skeleton("gloop", "", { y: 50, scale: 1.35 }),
    nineSlice("rebate", "images/kit/ribbon_red", { left: 18, top: 72, width: 216, height: 54 }, [
      label("text:lab", "i18n_457", "brightSmall", { y: 4, width: 144, height: 30 }),
    ]),
    label("name:lab", "", "heading", { top: 434, width: INNER_WIDTH, height: 42 }),
    inner("shelf", { top: 484, width: INNER_WIDTH, height: 140 }),
    node("rewards", {
      top: 484,
      width: INNER_WIDTH,
      height: 140,
      components: [part("Layout", { type: "row", spacing: 14 })],
    }),
    node("listPrice", { bottom: 148, width: 160, height: 36 }, [
      label("price:lab", "", "quiet", { width: 150, height: 32 }),
      nineSlice("line", "images/kit/white", { width: 84, height: 4, color: palette.quiet }),
    ]),
    button("buy:but", "orange", "$0.99", { bottom: 36, width: 300, height: 100 }),
  ]);
