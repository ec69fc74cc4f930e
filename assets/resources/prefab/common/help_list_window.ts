import { label, node, richText, sprite } from "#kit/build";
import { inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const WIDTH = 656;
const BOARD_SIZE = { width: WIDTH - 56, height: 182 };
const LIST_SIZE = { width: BOARD_SIZE.width - 16, height: BOARD_SIZE.height - 6 };

const item = row("help_list_item", { width: LIST_SIZE.width - 12, height: 156 }, [
  sprite("icon:spr", "", { left: 18, width: 112, height: 112 }),
  node("number", { left: 38, width: 72, height: 72 }, [
    sprite("disc", "images/kit/round_yellow", { width: 72, height: 72 }),
    label("number:lab", "1", "button", { y: 3 }),
  ]),
  richText("desc:ric", "text", { left: 148, maxWidth: LIST_SIZE.width - 188, lineHeight: 33 }),
]);

/** A list of help texts, high enough for one row. The window adds space for more. */
export default () =>
  popUp("help_list_window", "i18n_281", { width: WIDTH, height: BOARD_SIZE.height + 98, ribbon: "blue" }, [
    inner("board", { top: 68, ...BOARD_SIZE }, [table("list", item, LIST_SIZE)]),
  ]);
