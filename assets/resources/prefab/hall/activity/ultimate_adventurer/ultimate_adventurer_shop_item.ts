import { label, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { badge, row } from "#kit/panels";
import { scrollArea } from "#kit/windows";
import { LIST_WIDTH } from "./rows";

const HEIGHT = 172;

export default () => {
  const buy = button("buy:but", "orange", "i18n_201", {
    right: 14,
    bottom: 28,
    width: 186,
    height: 78,
    fixed: [badge("redpoint", { x: 82, y: 30, width: 34, height: 34 })],
  });
  return node("ultimate_adventurer_shop_item", { width: LIST_WIDTH, height: HEIGHT }, [
    row("bg", { width: LIST_WIDTH, height: HEIGHT }),
    label("title:lab", "", "strong", { left: 20, top: 8, width: 400, height: 38 }),
    label("limit:lab", "", "quiet", { right: 14, top: 12, width: 190, height: 32, align: "center" }),
    scrollArea("items:scroll", {
      x: -100,
      y: -22,
      width: 400,
      height: 112,
      horizontal: true,
      layout: part("Layout", { type: "row", spacing: 12, countsScale: true, alignX: "left", fits: true }),
    }),
    buy,
  ]);
};
