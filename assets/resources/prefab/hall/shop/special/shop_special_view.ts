import { countdown } from "#kit/bars";
import { label, node, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { badge, card, plate, type RibbonColor, tagRibbon } from "#kit/panels";
import { table } from "#kit/windows";
import { ROW_WIDTH } from "../cards";
import { banner, shopPage } from "../page";

const BANNER_SIZE = { width: ROW_WIDTH - 20, height: 260 };

const tag = (name: string, color: RibbonColor) =>
  tagRibbon(name, "", { left: -4, top: -12, color, labelName: "text" });

const item = node("shop_special_item", { width: ROW_WIDTH, height: 308 }, [
  card("frame", { width: ROW_WIDTH, height: 280 }),
  sprite("banner:spr", "", BANNER_SIZE),
  // Raise the figure, so that clouds at its feet stay above the frame.
  skeleton("figure", "", { ...BANNER_SIZE, y: 18 }),
  plate("words", { bottom: 24, width: BANNER_SIZE.width, height: 92 }),
  label("title:lab", "", "bright", { left: 30, bottom: 72, width: 400, height: 38 }),
  label("content:lab", "", "brightTiny", { left: 30, bottom: 34, width: 420, height: 34 }),
  countdown("time", "", { right: 22, top: 28, width: 220 }),
  button("enter:but", "green", "i18n_299", {
    right: 26,
    bottom: 30,
    width: 186,
    height: 80,
    fixed: [
      sprite("lock", "images/icon/lock", { x: 78, y: 24, width: 44, height: 44, active: false }),
      badge("redpoint", { x: 82, y: 32, width: 34, height: 34, active: false }),
    ],
  }),
  tag("popular", "red"),
  tag("discount", "orange"),
  tag("latest", "green"),
]);

export default () =>
  shopPage("shop_special_view", banner("i18n_298"), {}, (options) => table("list", item, options));
