import { label, node, part, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { card, inner } from "#kit/panels";
import { table } from "#kit/windows";
import claimSingleReward from "#prefab/common/claim_reward_single_item";
import { productCard } from "../hall/shop/cards";
import { PAGE_SIZE, page, remainingTimeLabel } from "./parts";

const ROW_SIZE = { width: PAGE_SIZE.width - 12, height: 190 };
const FREE_CARD_HEIGHT = 164;
const BOTTOM_MARGIN = 92;
const LIST_SIZE = {
  width: PAGE_SIZE.width,
  height: PAGE_SIZE.height - 60 - FREE_CARD_HEIGHT - 8 - BOTTOM_MARGIN,
};
const STREET_SIZE = { width: 560, height: 200 };

const CAR_PATH = "animation/mount/spine/Chongwu_motuo";

const runningFigure = (name: string, path: string) => skeleton(name, path, { animation: "run" });

const product = productCard("ten_thousand_draw_shop_item", {
  ...ROW_SIZE,
  indent: 16,
  isNarrow: false,
});

const emptyShop = node("empty", { bottom: BOTTOM_MARGIN, ...LIST_SIZE, active: false }, [
  label("text:lab", "i18n_304 i18n_305", "text", { top: 30, width: 560, height: 44 }),
  node("street", { y: -20, ...STREET_SIZE, components: [part("Mask")] }, [
    sprite("strip", "images/fighting_bg/grass/bg1", {
      y: 40,
      width: 1440 * 10,
      height: 560,
      mode: "tiled",
      // At this scale, five images are as long as the distance after which the street repeats.
      scale: 0.505,
    }),
    node("car", { y: -80, scale: 0.6 }, [
      runningFigure("back", `${CAR_PATH}_hou`),
      skeleton("rider", "animation/gloop/dollop", { y: 60, animation: "stand" }),
      runningFigure("front", `${CAR_PATH}_qian`),
    ]),
  ]),
]);

export default () =>
  page("ten_thousand_draw_shop_view", "i18n_8000725", [
    remainingTimeLabel({ top: 4, right: 0 }),
    card("free", { top: 60, width: PAGE_SIZE.width, height: FREE_CARD_HEIGHT }, [
      sprite("rays", "images/kit/rays", { left: 30, width: 150, height: 150, opacity: 160 }),
      sprite("gift", "images/icon/gift", { left: 50, width: 110, height: 110 }),
      label("name:lab", "i18n_12216", "heading", { x: 10, width: 240, height: 80 }),
      { ...claimSingleReward(), name: "item", x: 238, scaleX: 0.76, scaleY: 0.76 },
    ]),
    inner("board", { bottom: BOTTOM_MARGIN, ...LIST_SIZE }),
    table("list", product, {
      bottom: BOTTOM_MARGIN + 4,
      width: ROW_SIZE.width,
      height: LIST_SIZE.height - 8,
      values: { spacing: 30, PaddingUp: 34, PaddingDown: 8 },
    }),
    emptyShop,
    button("shop:but", "blue", "i18n_212", { bottom: 0, width: 280, height: 80 }),
  ]);
