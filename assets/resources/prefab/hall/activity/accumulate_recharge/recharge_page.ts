import type { NodeData } from "#engine/prefab";
import { bar, countdown } from "#kit/bars";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { badge, card, inner, panel } from "#kit/panels";
import { page, table } from "#kit/windows";
import claimSingleReward from "#prefab/common/claim_reward_single_item";

const WIDTH = 690;
const ROW_HEIGHT = 148;
const BUTTON_SIZE = { width: 158, height: 80 };
/** Distances of the list from the upper and the lower edge of the screen. The buttons are below it. */
const LIST_MARGINS = { top: 408, bottom: 130 };

const cell = (name: string) => {
  const claim = button("click_btn_gree", "green", "i18n_201", {
    right: 18,
    ...BUTTON_SIZE,
    fixed: [badge("redpoint", { x: 68, y: 30, width: 34, height: 34, active: false })],
  });
  return card(name, { width: WIDTH, height: ROW_HEIGHT }, [
    label("title0", "", "strong", { left: 24, top: 20, width: 260, height: 40 }),
    bar("ProgressBar", {
      left: 22,
      bottom: 26,
      width: 262,
      height: 42,
      color: "green",
      text: "",
      labelName: "title1",
    }),
    inner("shelf", { left: 300, width: 194, height: 116, tone: "peach" }),
    node("reward", {
      left: 300,
      width: 194,
      height: 116,
      components: [part("Layout", { type: "row", spacing: 4, countsScale: true })],
    }),
    button("click_btn_yellow", "yellow", "i18n_170", { right: 18, ...BUTTON_SIZE }),
    claim,
  ]);
};

/** The free reward. It stays at the right of the panel on taller screens, too. */
function freeReward(): NodeData {
  const claim = claimSingleReward();
  const components = [...(claim.components ?? []), part("Align", { top: 194 })];
  return { ...claim, name: "free", x: 250, y: 352, scaleX: 0.92, scaleY: 0.92, components };
}

/** A page of rewards for spending money, shared by two events. Their pages differ in title and cells. */
export const rechargePage = (name: string, title: string, cellName: string) =>
  page(name, title, { background: "images/background/shop", ribbon: "orange", helpName: "help:but" }, [
    countdown("time", "", { x: -150, top: 112, pinned: true, width: 380, height: 46 }),
    panel("purse", { top: 176, pinned: true, width: WIDTH, height: 220 }, [
      sprite("glow", "images/common/glow", { left: 10, width: 210, height: 210 }),
      sprite("gifts", "images/icon/accumulated_recharge", { left: 44, width: 140, height: 140 }),
    ]),
    label("money:lab", "", "heading", { x: 10, top: 246, pinned: true, width: 270, height: 80 }),
    freeReward(),
    table("list", cell(cellName), {
      ...LIST_MARGINS,
      pinned: true,
      width: WIDTH,
      height: DESIGN_SIZE.height - LIST_MARGINS.top - LIST_MARGINS.bottom,
      values: { spacing: 10 },
    }),
    button("shop:but", "blue", "i18n_212", { x: -166, bottom: 22, pinned: true, width: 300, height: 88 }),
    button("welfare:but", "green", "i18n_1202", { x: 166, bottom: 22, pinned: true, width: 300, height: 88 }),
  ]);
