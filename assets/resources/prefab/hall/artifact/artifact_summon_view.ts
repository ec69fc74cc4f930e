import { bar, pill } from "#kit/bars";
import { label, node, SCREEN, skeleton } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { inner, sheet } from "#kit/panels";
import { fillScreen } from "#kit/windows";

/** Space for the window's tabs below. */
const TABS = 72;
const SHEET = 470 + TABS;
const HALF = 322;
const SIDE = 169;

/** One way to draw: its tickets, a text about the odds, and a button. */
const draw = (place: number, text: string, color: "green" | "orange") => {
  const x = place === 1 ? -SIDE : SIDE;
  return [
    pill(`held${place}`, "", "0", { x, top: 150, width: 190 }),
    button(`draw${place}`, color, text, {
      x,
      bottom: 44 + TABS,
      width: HALF,
      height: 108,
      size: 29,
      cost: { icon: "", text: "x1" },
    }),
  ];
};

export default () =>
  node("artifact_summon_view", { ...SCREEN, components: [fillScreen()] }, [
    node("anvil", { y: 190, width: 360, height: 360 }, [
      skeleton("picture", "animation/banner_shenqichouka/banner_shenqichouka", {
        scale: 1.35,
        animation: "animation",
      }),
    ]),
    roundButton("btn_help", "info", { x: 304, top: 26, stays: true }),
    sheet("sheet", { height: SHEET }, [
      label("hint:lab", "i18n_31160011", "strong", { left: 32, top: 30, width: 500 }),
      bar("extra", { left: 28, top: 76, width: 530, height: 46, color: "purple", text: "0/20" }),
      button("btn_extra", "yellow", "", {
        right: 28,
        top: 50,
        width: 104,
        height: 84,
        icon: "images/icon/gift",
      }),
      ...draw(1, "i18n_488", "green"),
      ...draw(2, "i18n_489", "orange"),
      label("free:lab", "", "text", { x: -SIDE, top: 232, width: HALF - 20 }),
      inner("guarantee", { tone: "violet", x: SIDE, top: 208, width: HALF, height: 88 }, [
        label("left:lab", "", "heading", { left: 12, width: 54, align: "center" }),
        label("text:lab", "", "quiet", { right: 12, width: HALF - 90, height: 68 }),
      ]),
    ]),
  ]);
