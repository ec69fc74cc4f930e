import { field } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { table } from "#kit/windows";
import { guildIcon, guildWindow, levelTag } from "./parts";

const PANEL_SIZE = { width: 690, height: 1060 };
const LIST_BOX = { y: -6, width: 640, height: 730 };
const LIST_LEFT = -LIST_BOX.width / 2;

const item = row("guild_list_item", { width: LIST_BOX.width - 8, height: 126 }, [
  guildIcon("icon:spr", { x: LIST_LEFT + 70, y: 8, width: 92 }),
  levelTag({ x: LIST_LEFT + 70, y: -42 }),
  label("name:lab", "", "strong", { left: 130, y: 28, width: 290, height: 38 }),
  sprite("members", "images/icon/guild_members", { x: LIST_LEFT + 150, y: -24, width: 36, height: 36 }),
  label("count:lab", "", "quiet", { left: 170, y: -24, width: 90, height: 32 }),
  label("condition:lab", "", "quiet", { left: 266, y: -24, width: 160, height: 32 }),
  button("join", "green", "i18n_31710032", { right: 18, width: 172, height: 78 }),
  label("applied", "i18n_648", "quiet", { right: 18, width: 172, height: 40, active: false }),
]);

export default () =>
  guildWindow("guild_list_window", "i18n_141", { ...PANEL_SIZE, color: "blue" }, [
    field("edit_box:edi", "i18n_618", { x: -104, y: 428, width: 420, height: 70, maxLength: 10 }),
    button("search", "blue", "", {
      x: 158,
      y: 428,
      width: 84,
      height: 74,
      icon: "images/icon/search",
    }),
    button("refresh", "blue", "", {
      x: 258,
      y: 428,
      width: 84,
      height: 74,
      icon: "images/icon/refresh",
    }),
    inner("back", { ...LIST_BOX, width: LIST_BOX.width + 12, height: LIST_BOX.height + 12 }),
    table("list", item, LIST_BOX),
    node("none", { width: 400, height: 200, active: false }, [
      sprite("picture", "images/icon/guild", { y: 40, width: 130, height: 130, opacity: 150 }),
      label("text", "i18n_421", "quiet", { y: -56, width: 400, height: 40 }),
    ]),
    button("create", "green", "i18n_31710033", {
      y: -454,
      width: 380,
      height: 92,
      icon: "images/icon/guild_create",
    }),
  ]);
