import { bar, countdown } from "#kit/bars";
import { DESIGN_SIZE, label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const WIDTH = 660;
const HEIGHT = 860;
const LIST_SIZE = { width: WIDTH - 60, height: HEIGHT - 230 };
const ROW_SIZE = { width: LIST_SIZE.width - 8, height: 132 };
const BUTTON_OPTIONS = { right: 14, width: 152, height: 76, size: 26 };

const cell = row("task_share_item", ROW_SIZE, [
  node("item", { left: 14, width: 96, height: 96 }, [
    sprite("slot", "images/kit/slot", { width: 96, height: 96 }),
    sprite("icon:spr", "", { y: 3, width: 76, height: 76 }),
    label("num:lab", "", "brightTiny", { y: -35, width: 90, height: 26 }),
  ]),
  label("desc:lab", "", "strong", { left: 135, y: 20, width: 250, height: 64, lineHeight: 31 }),
  bar("progress_bar:pro", { x: -36, y: -34, width: 250, height: 30 }),
  button("share:but", "blue", "i18n_266", BUTTON_OPTIONS),
  button("receive:but", "green", "i18n_267", BUTTON_OPTIONS),
  node("completed", { right: 14, width: 152, height: 92 }, [
    sprite("tick", "images/kit/check", { y: 14, width: 54, height: 54 }),
    label("text", "i18n_193", "label", { y: -32, width: 150, height: 28 }),
  ]),
]);

const above = [node("fly_anim", DESIGN_SIZE)];

export default () =>
  popUp("task_share_window", "i18n_266", { width: WIDTH, height: HEIGHT, ribbon: "blue", above }, [
    label("note", "i18n_268", "quiet", { top: 66, width: WIDTH - 80, height: 34 }),
    countdown("refresh", "", { top: 108, width: 196, height: 44 }),
    inner("board", { top: 164, width: LIST_SIZE.width + 12, height: LIST_SIZE.height + 12 }),
    table("common_table_view", cell, { top: 170, ...LIST_SIZE, values: { spacing: 8, PaddingUp: 6 } }),
  ]);
