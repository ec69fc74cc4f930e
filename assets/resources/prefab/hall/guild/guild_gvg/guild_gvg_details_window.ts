import { DESIGN_SIZE, label, node, sprite } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";
import { rowBackgrounds } from "#kit/rows";
import { table } from "#kit/windows";
import { guildIcon, levelTag } from "../parts";
import { battlefield, timer } from "./war_parts";

const PANEL_SIZE = { width: 680, height: 1080 };
const INNER_WIDTH = 628;
const LIST_SIZE = { width: INNER_WIDTH - 12, height: 506 };
const ROW_SIZE = { width: LIST_SIZE.width - 8, height: 96 };
const ROW_LEFT = -ROW_SIZE.width / 2;

const guild = node("guild_gvg_details_guild_cell", ROW_SIZE, [
  ...rowBackgrounds(ROW_SIZE),
  guildIcon("icon:spr", { x: ROW_LEFT + 58, y: 4, width: 76 }),
  levelTag({ x: ROW_LEFT + 58, y: -32, width: 50, height: 28 }),
  label("name:lab", "", "strong", { left: 112, width: 320, height: 38 }),
  sprite("home", "images/icon/server", { x: ROW_LEFT + 478, width: 42, height: 42 }),
  label("server:lab", "", "quiet", { left: 504, width: 92, height: 34 }),
]);

export default () =>
  node("guild_gvg_details_window", DESIGN_SIZE, [
    panel("bg", PANEL_SIZE, [
      node("top", { top: 60, width: INNER_WIDTH, height: 280 }, [
        battlefield({ width: INNER_WIDTH, height: 214, top: 0 }),
        timer({ bottom: 0, width: INNER_WIDTH }),
        roundButton("btn_tip", "info", { x: INNER_WIDTH / 2 - 38, y: 100, width: 56 }),
      ]),
      node("centent", { top: 352, width: INNER_WIDTH, height: 580 }, [
        label("condiotn", "", "heading", { top: 4, width: INNER_WIDTH, height: 44 }),
        inner("back", { top: 56, width: INNER_WIDTH, height: LIST_SIZE.height + 12 }),
        table("common_table_view", guild, { top: 62, ...LIST_SIZE }),
      ]),
      node("btm", { ...PANEL_SIZE }, [
        button("btn_enter", "green", "i18n_339", { bottom: 34, width: 320, height: 100 }),
        roundButton("reward", "yellow", { x: 248, bottom: 42, width: 84, icon: "images/icon/gift" }),
        roundButton("btn_close", "close", { x: PANEL_SIZE.width / 2 - 22, y: PANEL_SIZE.height / 2 - 22 }),
      ]),
      ribbon("ribbon", "i18n_29500012", { y: PANEL_SIZE.height / 2 + 2, width: 460, color: "purple" }),
    ]),
  ]);
