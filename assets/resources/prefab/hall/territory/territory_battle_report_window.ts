import { DESIGN_SIZE, label, node, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { badge, inner, panel, ribbon, row } from "#kit/panels";
import { textStyles } from "#kit/text";
import { choices } from "#kit/toggles";
import { table } from "#kit/windows";

const WIDTH = 688;
const HEIGHT = 1100;
const TOP = HEIGHT / 2;
const ROW_SIZE = { width: 614, height: 140 };
const LIST_OPTIONS = { y: 6, width: ROW_SIZE.width + 4, height: HEIGHT - 286 };
const BUTTON_OPTIONS = { y: -TOP + 84, width: 300, height: 84, size: 28, active: false };

/** A report on what another player has done to the player. */
const reportRow = node("territory_battle_report_item", ROW_SIZE, [
  row("back", { ...ROW_SIZE, components: [pressable(1)] }),
  node("head", { left: 14, width: 96, height: 96 }),
  sprite("won", "images/icon/gain", { left: 84, bottom: 14, width: 42, height: 42 }),
  sprite("lost", "images/icon/loss", { left: 84, bottom: 14, width: 42, height: 42 }),
  label("text:lab", "", textStyles.text, { left: 134, y: 14, width: 310, height: 92, lineHeight: 30 }),
  label("time:lab", "", textStyles.label, { left: 134, bottom: 10, width: 200, height: 26 }),
  roundButton("btn_watch", "orange", { right: 88, width: 66, icon: "images/icon/replay" }),
  roundButton("btn_go", "green", { right: 14, width: 66, icon: "images/icon/territory" }),
  badge("redpoint", { right: -4, top: -4, width: 32, height: 32 }),
]);

const farmLogRow = node("territory_farm_log_item", ROW_SIZE);

/** Lists what other players have done in the player's camp and farm. */
export default () =>
  node("territory_battle_report_window", DESIGN_SIZE, [
    panel("board", { width: WIDTH, height: HEIGHT }),
    ribbon("ribbon", "i18n_426", { y: TOP + 2, width: 440, color: "orange" }),
    choices("toggleGroup", ["i18n_13841", "i18n_406", "i18n_427"], {
      y: TOP - 88,
      width: LIST_OPTIONS.width,
    }),
    inner("field", { ...LIST_OPTIONS, width: LIST_OPTIONS.width + 12, height: LIST_OPTIONS.height + 10 }),
    table("list", reportRow, { ...LIST_OPTIONS, values: { spacing: 8 } }),
    table("farm_list", farmLogRow, { ...LIST_OPTIONS, values: { spacing: 8 } }),
    node("none", { y: 20, width: 460, height: 240, active: false }, [
      sprite("picture", "images/icon/battle_report", { y: 40, width: 150, height: 150, opacity: 150 }),
      label("text", "i18n_421", textStyles.quiet, { y: -66, width: 460, height: 40 }),
    ]),
    button("btn_delete", "red", "i18n_428", { ...BUTTON_OPTIONS, x: -158 }),
    button("btn_read", "green", "i18n_429", { ...BUTTON_OPTIONS, x: 158 }),
    button("btn_thank", "green", "i18n_31840007", { ...BUTTON_OPTIONS, width: 360 }),
    roundButton("close", "close", { x: WIDTH / 2 - 22, y: TOP - 22 }),
  ]);
