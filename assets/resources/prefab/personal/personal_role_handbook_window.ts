import { label, node, part, sprite } from "#kit/build";
import { badgedButton } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 940;
const INNER_WIDTH = WIDTH - 56;
const LEVEL_ROW_SIZE = { width: INNER_WIDTH, height: 62 };

const levelRow = row("personal_role_handbook_prop", LEVEL_ROW_SIZE, [
  label("level:lab", "", "strong", { left: 18, y: 2, width: 130 }),
  label("need:lab", "", "quiet", { x: -20, y: 2, width: 220 }),
  label("bonus:lab", "", "gain", { right: 70, y: 2, width: 150, align: "right" }),
  sprite("reached", "images/icon/check", { right: 14, y: 2, width: 44, height: 44 }),
]);

export default () =>
  popUp("personal_role_handbook_window", "", { width: WIDTH, height: HEIGHT, titleName: "title:lab" }, [
    label("des:lab", "", "quiet", { top: 54, width: INNER_WIDTH, height: 56 }),
    label("collection:lab", "i18n_94", "strong", { left: 30, top: 124, width: 300 }),
    label("count:lab", "", "gain", { right: 30, top: 124, width: 120, align: "right" }),
    inner("shelf", { top: 166, width: INNER_WIDTH, height: 172 }),
    node("gloops", {
      top: 184,
      width: INNER_WIDTH,
      height: 104,
      components: [part("Layout", { type: "row", spacing: 26 })],
    }),
    label("info:lab", "i18n_95", "strong", { left: 30, top: 352, width: 260 }),
    label("total:lab", "", "text", { right: 30, top: 352, width: 280, align: "right" }),
    table("list", levelRow, { top: 396, ...LEVEL_ROW_SIZE, height: 414, values: { spacing: 8 } }),
    badgedButton("enhance", "green", "i18n_21", { bottom: 28, width: 320, height: 92 }),
  ]);
