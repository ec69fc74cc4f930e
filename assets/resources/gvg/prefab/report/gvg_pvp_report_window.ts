import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";

const WIDTH = 676;
const HEIGHT = 1000;
const ROW_SIZE = { width: 612, height: 212 };
const LIST_SIZE = { width: ROW_SIZE.width + 12, height: HEIGHT - 104 };
const BUTTON_OPTIONS = { width: 196, height: 58, size: 24 };

const fighter = (name: string, x: number) =>
  node(name, { x, y: 36, width: 180, height: 120 }, [
    node("head", { y: 16, width: 80, height: 80 }),
    label("name:lab", "", textStyles.strong, { y: -42, width: 180, height: 30 }),
    sprite("won", "images/icon/crown", { x: 44, y: 48, width: 44, height: 44 }),
  ]);

/** A past fight: both players, its place and its time. */
const reportCell = () =>
  node("gvg_pvp_report_cell", ROW_SIZE, [
    row("back", ROW_SIZE),
    fighter("attack", -208),
    fighter("defense", 208),
    sprite("swords", "gvg/images/map/crossed_swords", { y: 66, width: 74, height: 67 }),
    label("city:lab", "", "quiet", { y: 14, width: 224, height: 30 }),
    label("time:lab", "", "label", { y: -14, width: 160, height: 26 }),
    button("btn_watch", "green", "i18n_31610004", { x: -104, bottom: 12, ...BUTTON_OPTIONS }),
    button("btn_details", "blue", "i18n_524", { x: 104, bottom: 12, ...BUTTON_OPTIONS }),
  ]);

export default () =>
  popUp("gvg_pvp_report_window", "i18n_31610003", { width: WIDTH, height: HEIGHT, ribbon: "orange" }, [
    inner("board", { top: 64, ...LIST_SIZE }),
    table("list", reportCell, {
      top: 66,
      ...LIST_SIZE,
      height: LIST_SIZE.height - 4,
      values: { spacing: 8 },
    }),
    node("none", { width: 460, height: 260 }, [
      sprite("picture", "gvg/images/map/camp_fire", { y: 50, width: 146, height: 109 }),
      label("text", "i18n_31610005", "quiet", { y: -52, width: 460, height: 40 }),
    ]),
  ]);
