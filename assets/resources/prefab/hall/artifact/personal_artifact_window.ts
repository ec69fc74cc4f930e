import { label, node, part, sprite } from "#kit/build";
import { button, roundButton, rowLayout } from "#kit/buttons";
import { TILE_WIDTH } from "#kit/items";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { artifactFace, EFFECTS_SIZE, effectsBoards } from "./parts";

const WIDTH = 676;
const HEIGHT = 1140;
const INNER_WIDTH = WIDTH - 56;
const CELL_GAP = 13;
const ROW_SIZE = { width: 5 * TILE_WIDTH + 4 * CELL_GAP, height: TILE_WIDTH };
const DETAIL_AREA = { top: 58, height: 134 + EFFECTS_SIZE.height };
const BUTTONS_TOP = DETAIL_AREA.top + DETAIL_AREA.height + 14;
const LIST_TOP = BUTTONS_TOP + 104;
const LIST_SIZE = { width: ROW_SIZE.width + 16, height: HEIGHT - LIST_TOP - 40 };
const BUTTON_OPTIONS = { width: 198, height: 88, size: 28 };

const row = node("personal_artifact_cell", {
  ...ROW_SIZE,
  components: [part("Layout", { spacing: CELL_GAP, alignX: "left" })],
});

const detail = node("detail", { ...DETAIL_AREA, width: INNER_WIDTH }, [
  artifactFace("face", { left: 4, top: 4 }),
  label("name:lab", "", "heading", { left: 136, top: 38, width: 440 }),
  ...effectsBoards(INNER_WIDTH, 134),
]);

const buttons = node(
  "buttons",
  { top: BUTTONS_TOP, width: INNER_WIDTH, height: BUTTON_OPTIONS.height, components: [rowLayout(13)] },
  [
    button("btn_reset", "blue", "i18n_493", BUTTON_OPTIONS),
    button("btn_upgrade", "green", "i18n_31160003", { ...BUTTON_OPTIONS, cost: { icon: "", text: "0/1" } }),
    button("btn_awake", "purple", "i18n_31160004", BUTTON_OPTIONS),
    button("btn_equip", "orange", "i18n_63", BUTTON_OPTIONS),
    // This button replaces the previous one. `pays` prevents a double tap from pressing both.
    button("btn_unequip", "red", "i18n_832", { ...BUTTON_OPTIONS, pays: true }),
  ],
);

export default () =>
  popUp(
    "personal_artifact_window",
    "i18n_21000016",
    { width: WIDTH, height: HEIGHT, ribbon: "purple", panelName: "windowNode", closeName: "btn_close" },
    [
      detail,
      buttons,
      label("unselected", "i18n_499", "heading", { top: 220, width: INNER_WIDTH, active: false }),
      inner("board", { top: LIST_TOP, width: LIST_SIZE.width + 12, height: LIST_SIZE.height + 14 }),
      table("common_table_view", row, {
        top: LIST_TOP + 7,
        ...LIST_SIZE,
        values: { spacing: CELL_GAP, PaddingUp: -CELL_GAP / 2 },
      }),
      node("empty", { top: LIST_TOP + 100, width: INNER_WIDTH, height: 240, active: false }, [
        sprite("rays", "images/kit/rays", { y: 430, width: 420, height: 420, opacity: 150 }),
        sprite("ring", "images/icon/rings", { y: 430, width: 230, height: 230 }),
        label("text:lab", "i18n_501", "heading", { top: 20, width: INNER_WIDTH - 60 }),
        button("btn_get", "green", "i18n_502", { top: 100, width: 320, height: 92, size: 30 }),
      ]),
      roundButton("btn_help", "info", { left: -12, top: -12, width: 60 }),
    ],
  );
