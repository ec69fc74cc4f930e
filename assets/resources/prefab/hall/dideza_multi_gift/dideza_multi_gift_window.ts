import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const INNER_WIDTH = WIDTH - 56;

export default () =>
  popUp(
    "dideza_multi_gift_window",
    "",
    { width: WIDTH, height: 690, ribbon: "purple", titleName: "title:lab" },
    [
      inner("stage", { top: 62, width: INNER_WIDTH, height: 260, tone: "violet" }, [
        sprite("rays", "images/kit/rays", { width: 250, height: 250, opacity: 150 }),
        sprite("picture", "images/hall/shop/gift/gift_15", { width: 230, height: 230 }),
      ]),
      nineSlice("rebate", "images/kit/ribbon_red", { left: 18, top: 72, width: 200, height: 54 }, [
        label("text:lab", "", "brightSmall", { y: 4, width: 130, height: 30 }),
      ]),
      inner("shelf", { top: 338, width: INNER_WIDTH, height: 140 }),
      node("rewards", {
        top: 338,
        width: INNER_WIDTH,
        height: 140,
        components: [part("Layout", { type: "row", spacing: 14 })],
      }),
      label("limit:lab", "", "quiet", { bottom: 154, width: INNER_WIDTH, height: 32 }),
      button("buy:but", "orange", "$49.99", { bottom: 36, width: 300, height: 100 }),
    ],
  );
