import { label, node, part, sliced } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const SHELF = { top: 176, width: WIDTH - 56, height: 140 };

export default () =>
  popUp("fund_pass_window", "", { width: WIDTH, height: 500, ribbon: "orange", titleName: "title:lab" }, [
    label("text:lab", "i18n_289", "heading", { top: 60, width: WIDTH - 72, height: 42 }),
    sliced("rate", "images/kit/ribbon_red", { top: 108, width: 300, height: 58 }, [
      label("text:lab", "", "bright", { y: 4, width: 210, height: 34 }),
    ]),
    inner("shelf", { ...SHELF, tone: "peach" }),
    node("rewards", {
      ...SHELF,
      components: [part("Layout", { type: "row", spacing: 10, countsScale: true })],
    }),
    button("buy:but", "orange", "$0.99", { bottom: 40, width: 300, height: 100 }),
  ]);
