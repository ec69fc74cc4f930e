import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { inner, panel, ribbon, row } from "#kit/panels";
import { battlefield, timer } from "./war_parts";

const PANEL_SIZE = { width: 680, height: 960 };
const INNER_WIDTH = 628;
const PAGE_BOX = { y: -100, width: INNER_WIDTH, height: 400 };
const ROW_SIZE = { width: INNER_WIDTH, height: 88 };
const RANKING_SIZE = { width: INNER_WIDTH, height: 126 };

const condition = (index: number) =>
  row(`condition_cell_${index}`, { y: (1 - index) * (ROW_SIZE.height + 10), ...ROW_SIZE }, [
    sprite("icon", ["guild_members", "weapon", "sign_in"].map((name) => `images/icon/${name}`)[index], {
      left: 16,
      width: 56,
      height: 56,
    }),
    label("txt", "", "strong", { left: 94, width: ROW_SIZE.width - 180, height: 40 }),
    sprite("met", "images/icon/check", { right: 18, width: 52, height: 52 }),
    sprite("unmet", "images/icon/close", { right: 20, width: 44, height: 44, active: false }),
  ]);

const ranking = (index: number, icon: string, text: string) =>
  row(`condition_cell_${index}`, { y: (0.5 - index) * (RANKING_SIZE.height + 12), ...RANKING_SIZE }, [
    sprite("icon", `images/icon/${icon}`, { left: 20, width: 84, height: 84 }),
    label("text", text, "heading", { left: 130, width: 300, height: 44 }),
    button("btnClick", "blue", "i18n_425", { right: 20, width: 190, height: 78 }),
  ]);

const conditionPage = node("centent", PAGE_BOX, [
  node("conditions", { y: 52, width: INNER_WIDTH, height: 290 }, [0, 1, 2].map(condition)),
  inner("count", { y: -146, width: INNER_WIDTH, height: 70, tone: "peach" }),
  label("signCnt", "", "heading", { x: -20, y: -146, width: 420, height: 44, components: [pressable(0.98)] }),
  roundButton("btn_find", "blue", {
    x: INNER_WIDTH / 2 - 42,
    y: -146,
    width: 58,
    icon: "images/icon/search",
  }),
]);

const rankPage: NodeData = {
  ...node("centent1", PAGE_BOX, [
    label("title", "i18n_31710041", "heading", { y: 168, width: INNER_WIDTH, height: 44 }),
    node("conditions", { y: -8, width: INNER_WIDTH, height: 290 }, [
      ranking(0, "guild", "i18n_9950"),
      ranking(1, "ranking", "i18n_12427"),
    ]),
  ]),
  active: false,
};

const successPanel = node(
  "success_wind",
  { ...DESIGN_SIZE, active: false, components: [part("InputBlocker")] },
  [
    panel("panel", { width: 560, height: 470 }, [
      sprite("rays", "images/kit/rays", { y: 92, width: 260, height: 260, opacity: 150 }),
      sprite("swords", "images/icon/guild_war", { y: 92, width: 150, height: 150 }),
      label("text", "i18n_31710040", "heading", { y: -26, width: 490, height: 44 }),
    ]),
    ribbon("ribbon", "i18n_11270", { y: 237, width: 420, color: "green" }),
    button("btnClick", "green", "i18n_27", { y: -110, width: 240, height: 84 }),
    label("time", "", "quiet", { y: -184, width: 490, height: 36 }),
  ],
);

const signUpButton = button("btn_signup", "green", "i18n_11268", {
  width: 320,
  height: 100,
  bottom: 30,
  labelName: "txt",
});

const buttonImages = { btn_yellow: "images/kit/button_yellow", btn_gree: "images/kit/button_green" };

export default () =>
  node(
    "guild_gvg_signup_window",
    { ...DESIGN_SIZE, components: [part("guild_gvg_signup_window", buttonImages)] },
    [
      panel("bg", PANEL_SIZE, [
        node("top", { top: 60, width: INNER_WIDTH, height: 280 }, [
          battlefield({ width: INNER_WIDTH, height: 214, top: 0 }),
          timer({ bottom: 0, width: INNER_WIDTH }),
          roundButton("btn_tip", "info", { x: INNER_WIDTH / 2 - 38, y: 100, width: 56 }),
        ]),
        conditionPage,
        rankPage,
        node("btm", { ...PANEL_SIZE }, [
          signUpButton,
          roundButton("btn_close", "close", { x: PANEL_SIZE.width / 2 - 22, y: PANEL_SIZE.height / 2 - 22 }),
        ]),
        roundButton("reward", "yellow", { x: 248, bottom: 38, width: 84, icon: "images/icon/gift" }),
        roundButton("change_btn", "purple", { x: -248, bottom: 38, width: 84, icon: "images/icon/ranking" }),
        ribbon("ribbon", "i18n_29500012", { y: PANEL_SIZE.height / 2 + 2, width: 460, color: "purple" }),
      ]),
      successPanel,
    ],
  );
