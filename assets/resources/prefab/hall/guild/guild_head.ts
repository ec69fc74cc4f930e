import { bar } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { textStyles } from "#kit/text";
import { guildIcon, levelTag } from "./parts";

/** Width of the sections in a window that shows a guild. */
export const BOARD_SIZE = { width: 648 };
const INNER_WIDTH = BOARD_SIZE.width;
const ROW_SIZE = { width: INNER_WIDTH - 20, height: 108 };
const ROW_LEFT = -ROW_SIZE.width / 2;

const tag = (name: string, tone: "peach" | "violet" | "sky") =>
  inner(name, { x: ROW_LEFT + 178, y: -26, width: 132, height: 38, tone });

/** A guild member in the list. */
export const member = row("guild_details_item", ROW_SIZE, [
  node("icon:spr", { x: ROW_LEFT + 58, width: 80, height: 80 }),
  sprite("online", "images/kit/round_green", { x: ROW_LEFT + 92, y: -32, width: 26, height: 26 }),
  sprite("offline", "images/kit/round_grey", {
    x: ROW_LEFT + 92,
    y: -32,
    width: 26,
    height: 26,
    active: false,
  }),
  tag("title_bg1", "peach"),
  tag("title_bg2", "violet"),
  tag("title_bg3", "sky"),
  label("g_name:lab", "", "strong", { left: 114, y: 24, width: 210, height: 36 }),
  label("g_job:lab", "", textStyles.label, { x: ROW_LEFT + 178, y: -26, width: 120, height: 30 }),
  sprite("power", "images/icon/weapon", { x: ROW_LEFT + 352, y: 24, width: 38, height: 38 }),
  label("g_fp:lab", "", "strong", { left: 376, y: 24, width: 120, height: 36 }),
  label("g_time:lab", "", textStyles.label, { left: 334, y: -26, width: 170, height: 30 }),
  sprite("sign_up", "images/icon/guild_war", { x: ROW_LEFT + 534, width: 54, height: 54 }),
  roundButton("manage", "blue", { x: ROW_LEFT + 592, width: 56, icon: "images/icon/settings" }),
]);

const head = row("head", { top: 56, width: INNER_WIDTH, height: 150 }, [
  guildIcon("icon:spr", { x: -248, y: 8, width: 108 }),
  levelTag({ x: -248, y: -50 }),
  label("name:lab", "", "heading", { left: 152, y: 40, width: 330, height: 42 }),
  label("id:lab", "", "quiet", { left: 152, y: 2, width: 200, height: 32 }),
  sprite("members", "images/icon/guild_members", { x: 206, y: 38, width: 44, height: 44 }),
  label("count:lab", "", "strong", { left: 558, y: 38, width: 78, height: 36 }),
  bar("exp:pro", { x: 68, y: -42, width: 480, height: 36, text: "" }),
]);

/** The guild's data, and its notice. */
export const guildHead = [
  head,
  inner("notice", { top: 214, width: INNER_WIDTH, height: 82, tone: "peach" }, [
    sprite("picture", "images/icon/announcement", { x: -286, width: 54, height: 54 }),
    label("text:lab", "", "text", { left: 74, width: 552, height: 66, lineHeight: 30 }),
  ]),
];
