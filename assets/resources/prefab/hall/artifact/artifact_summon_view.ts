/*
 * Builds the summon page of the forge window: an animated anvil above a sheet with a progress bar,
 * a gift button and two ways to draw. The sheet is laid out in two columns, one for each draw, and
 * the texts above the draw buttons follow the same columns.
 */
import { bar, pill } from "#kit/bars";
import { DESIGN_SIZE, label, node, skeleton } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { bottomSheet, inner } from "#kit/panels";
import { fillScreen } from "#kit/windows";

/** Height of the window's tabs, which are below this page. */
const TABS_HEIGHT = 72;
/**
 * The tabs' height is added here and again to the draw buttons' distance from the bottom, so the
 * contents stay above the tabs.
 */
const SHEET_HEIGHT = 470 + TABS_HEIGHT;
const HALF_WIDTH = 322;
/**
 * Half of the distance between the columns' centers. Columns of 322 at -169 and 169 leave a gap of
 * 16 in the middle.
 */
const BUTTON_X = 169;

/** One way to draw: the player's number of tickets, and the button that uses them. */
const drawOption = (index: number, text: string, color: "green" | "orange") => {
  // Index 1 goes to the left and any other index to the right, so a third option would cover the
  // second.
  const x = index === 1 ? -BUTTON_X : BUTTON_X;
  return [
    pill(`held${index}`, "", "0", { x, top: 150, width: 190 }),
    button(`draw${index}`, color, text, {
      x,
      bottom: 44 + TABS_HEIGHT,
      width: HALF_WIDTH,
      height: 108,
      size: 29,
      cost: { icon: "", text: "x1" },
    }),
  ];
};

/**
 * The free text belongs to the first draw and the guarantee to the second, which is why they use
 * -169 and 169. The guarantee ends at 208 + 88 = 296, and the draw buttons start at 542 - 116 -
 * 108 = 318.
 */
export default () =>
  node("artifact_summon_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    node("anvil", { y: 190, width: 360, height: 360 }, [
      skeleton("picture", "animation/banner_shenqichouka/banner_shenqichouka", {
        scale: 1.35,
        animation: "animation",
      }),
    ]),
    roundButton("btn_help", "info", { x: 304, top: 26, pinned: true }),
    bottomSheet("sheet", { height: SHEET_HEIGHT }, [
      label("hint:lab", "i18n_31160011", "strong", { left: 32, top: 30, width: 500 }),
      bar("extra", { left: 28, top: 76, width: 530, height: 46, color: "purple", text: "0/20" }),
      button("btn_extra", "yellow", "", {
        right: 28,
        top: 50,
        width: 104,
        height: 84,
        icon: "images/icon/gift",
      }),
      ...drawOption(1, "i18n_488", "green"),
      ...drawOption(2, "i18n_489", "orange"),
      label("free:lab", "", "text", { x: -BUTTON_X, top: 232, width: HALF_WIDTH - 20 }),
      inner("guarantee", { tone: "violet", x: BUTTON_X, top: 208, width: HALF_WIDTH, height: 88 }, [
        label("left:lab", "", "heading", { left: 12, width: 54, align: "center" }),
        label("text:lab", "", "quiet", { right: 12, width: HALF_WIDTH - 90, height: 68 }),
      ]),
    ]),
  ]);
