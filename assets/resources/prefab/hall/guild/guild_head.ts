import { bar } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { texts } from "#kit/text";
import { guildIcon, levelTag } from "./parts";

/** What stands on the board of a guild is so wide. */
export const BOARD = { width: 648 };
const INSIDE = BOARD.width;
const ROW = { width: INSIDE - 20, height: 108 };
const LEFT = -ROW.width / 2;

const tag = (name: string, tone: "peach" | "violet" | "sky") =>
  inner(name, { x: LEFT + 178, y: -26, width: 132, height: 38, tone });

/** A member in the list. */
export const member = row("guild_details_item", ROW, [
  node("icon:spr", { x: LEFT + 58, width: 80, height: 80 }),
  sprite("online", "images/kit/round_green", { x: LEFT + 92, y: -32, width: 26, height: 26 }),
  sprite("offline", "images/kit/round_grey", { x: LEFT + 92, y: -32, width: 26, height: 26, active: false }),
  tag("title_bg1", "peach"),
  tag("title_bg2", "violet"),
  tag("title_bg3", "sky"),
  label("g_name:lab", "", "strong", {
    x: LEFT + 114,
    y: 24,
    anchorX: 0,
    width: 210,
    height: 36,
    align: "left",
  }),
  label("g_job:lab", "", texts.label, { x: LEFT + 178, y: -26, width: 120, height: 30 }),
  sprite("power", "images/icon/weapon", { x: LEFT + 352, y: 24, width: 38, height: 38 }),
  label("g_fp:lab", "", "strong", {
    x: LEFT + 376,
    y: 24,
    anchorX: 0,
    width: 120,
    height: 36,
    align: "left",
  }),
  label("g_time:lab", "", texts.label, {
    x: LEFT + 334,
    y: -26,
    anchorX: 0,
    width: 170,
    height: 30,
    align: "left",
  }),
  sprite("sign_up", "images/icon/guild_war", { x: LEFT + 534, width: 54, height: 54 }),
  roundButton("manage", "blue", { x: LEFT + 592, width: 56, icon: "images/icon/settings" }),
]);

const head = row("head", { top: 56, width: INSIDE, height: 150 }, [
  guildIcon("icon:spr", { x: -248, y: 8, width: 108 }),
  levelTag({ x: -248, y: -50 }),
  label("name:lab", "", "heading", { x: -172, y: 40, anchorX: 0, width: 330, height: 42, align: "left" }),
  label("id:lab", "", "quiet", { x: -172, y: 2, anchorX: 0, width: 200, height: 32, align: "left" }),
  sprite("members", "images/icon/guild_members", { x: 206, y: 38, width: 44, height: 44 }),
  label("count:lab", "", "strong", { x: 234, y: 38, anchorX: 0, width: 78, height: 36, align: "left" }),
  bar("exp:pro", { x: 68, y: -42, width: 480, height: 36, text: "" }),
]);

/** Who the guild is, and what it has to say. */
export const guildHead = [
  head,
  inner("notice", { top: 214, width: INSIDE, height: 82, tone: "peach" }, [
    sprite("picture", "images/icon/announcement", { x: -286, width: 54, height: 54 }),
    label("text:lab", "", "text", { x: 26, width: 552, height: 66, align: "left", lineHeight: 30 }),
  ]),
];
