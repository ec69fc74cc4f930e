import { field } from "#kit/bars";
import { node } from "#kit/build";
import { button } from "#kit/buttons";
import { badge, inner } from "#kit/panels";
import { choices } from "#kit/toggles";
import { fill, popUp, table } from "#kit/windows";
import { emptyChatNotice } from "./message_list";
import { actionButton, personRow } from "./people";

const SIZE = { width: 700, height: 1020 };
const BOARD_OPTIONS = { top: 142, bottom: 40, width: 636, height: 838 };
const LIST_SIZE = { width: 620, height: 822 };

/** A player with all possible actions. The cell shows those that apply to its list. */
const friendRow = personRow("friend_item", LIST_SIZE.width - 8, [
  actionButton("chat", "chat", "green"),
  actionButton("add", "add_friend", "green"),
  actionButton("accept", "check", "green"),
  actionButton("refuse", "close", "red"),
  actionButton("unblock", "unlock", "blue"),
  actionButton("remove", "remove_friend", "red"),
]);

export default () =>
  popUp("friends_window", "i18n_12020", { ...SIZE, ribbon: "blue" }, [
    node("tabs", { top: 62, width: 628, height: 64 }, [
      choices("kinds", ["i18n_12020", "i18n_31500008", "i18n_1030", "i18n_12021"], {
        width: 628,
        height: 64,
      }),
      badge("redpoint", { x: -6, y: 26, width: 34, height: 34, active: false }),
    ]),
    inner("board", { ...BOARD_OPTIONS, pinned: true }, [
      node("area", { ...LIST_SIZE, top: 8, bottom: 8, pinned: true }, [
        table("list", friendRow, { ...LIST_SIZE, components: [fill()] }),
      ]),
    ]),
    emptyChatNotice("i18n_31500003"),
    node("search", { bottom: 46, width: 628, height: 84 }, [
      field("edit", "i18n_31500006", { left: 0, width: 420, height: 72, maxLength: 24 }),
      button("find", "green", "i18n_31500009", { right: 0, width: 192, height: 78, size: 30 }),
    ]),
  ]);
