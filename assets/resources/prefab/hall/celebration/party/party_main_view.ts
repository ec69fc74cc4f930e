import type { ComponentName } from "#engine/component";
import type { NodeData } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { badge, inner, panel, ribbon } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { partPage } from "../page_size";

const PARTY_FOLDER = "images/hall/celebration/party/";
const CREAM_IMAGE = "images/item/item_11022045";
const TOP_SIZE = { width: 708, height: 134 };
const BOARD_SIZE = { width: 712, height: 330 };
/** Size of the table with the cake. The panel covers all but its upper `visibleHeight`. */
const TABLE_SIZE = { width: 720, height: 190, visibleHeight: 62 };

const guest = (name: string, path: string, x: number, scaleX: number) =>
  skeleton(name, path, { x, y: 26, scaleX, scale: Math.abs(scaleX), animation: "stand" });

/** The cake and two guests. They stand on the panel's upper edge, on screens of any height. */
const stage = node("stage", { bottom: BOARD_SIZE.height - 6, pinned: true, width: 720, height: 0 }, [
  sprite("table", `${PARTY_FOLDER}table`, {
    y: TABLE_SIZE.visibleHeight - TABLE_SIZE.height / 2,
    width: TABLE_SIZE.width,
    height: TABLE_SIZE.height,
  }),
  node("party_cake", { y: 34, width: 360, height: 420, components: [part("party_cake")] }, [
    skeleton("next:ske", "animation/celebration/cake", { animation: "loop3" }),
    skeleton("cake:ske", "animation/celebration/cake", { animation: "1" }),
    node("confetti", { y: 260 }),
  ]),
  guest("guest1", "animation/fashion/birthday_dumpling", -262, 0.86),
  guest("guest2", "animation/gloop/nana_broth", 266, -0.86),
]);

const top = panel("top", { ...TOP_SIZE, top: -4, pinned: true, components: [pressable(0.98)] }, [
  sprite("cup", "images/icon/ranking", { left: 16, width: 76, height: 76 }),
  label("title:lab", "i18n_12502", textStyles.strong, { left: 98, top: 14, width: 250, height: 30 }),
  label("names:lab", "", textStyles.label, { left: 98, top: 44, width: 250, height: 66, lineHeight: 22 }),
  inner("own", { x: 178, width: 318, height: 106, tone: "sand" }),
  label("rank:lab", "-", textStyles.heading, { x: 54, width: 66, height: 44 }),
  node("rewards", {
    x: 208,
    width: 234,
    height: 106,
    components: [part("Layout", { type: "row", spacing: 4, wraps: true, countsScale: true, alignX: "left" })],
  }),
]);

const daily = panel("daily", { x: -276, top: TOP_SIZE.height + 2, pinned: true, width: 152, height: 204 }, [
  label("title:lab", "i18n_12474", textStyles.label, { top: 12, width: 124, height: 44, lineHeight: 21 }),
  node("items", { y: -2, width: 92, height: 92 }),
  nineSlice("mask", "images/kit/dark", { y: -2, width: 90, height: 90, opacity: 120 }),
  sprite("check", "images/kit/check", { y: -2, width: 60, height: 60 }),
  button("btn", "green", "i18n_201", { bottom: 10, width: 128, height: 50, size: 21 }),
  badge("red", { x: 62, y: 90 }),
]);

/** The next reward of a row, at the right end of its bar. */
const rewardIcon = (component: ComponentName): NodeData =>
  node("icon", { right: 10, width: 96, height: 96, components: [part(component)] }, [
    sprite("slot", "images/kit/slot", { width: 92, height: 92 }),
    node("item", { width: 92, height: 92 }),
    sprite("box:spr", "", { width: 84, height: 84, active: false }),
    nineSlice("mask", "images/kit/dark", { width: 88, height: 88, opacity: 120, active: false }),
    sprite("check", "images/kit/check", { width: 58, height: 58, active: false }),
    node("btn", { width: 96, height: 96, components: [pressable()] }),
    badge("red", { x: 40, y: 38 }),
  ]);

const ROW_SIZE = { width: 668, height: 98 };
const progressBar = (color: "purple" | "yellow") =>
  bar("progress", { left: 20, bottom: 14, width: 530, height: 38, color, progress: 0, text: "" });

const board = panel("board", { ...BOARD_SIZE, bottom: 0, pinned: true }, [
  inner("server", { ...ROW_SIZE, top: 18, tone: "violet" }, [
    label("title:lab", "i18n_13653", textStyles.strong, { left: 22, top: 10, width: 500, height: 32 }),
    progressBar("purple"),
    rewardIcon("party_main_server_icon"),
  ]),
  inner("level", { ...ROW_SIZE, top: 122, tone: "sand" }, [
    label("title:lab", "i18n_12475", textStyles.strong, { left: 22, top: 10, width: 400, height: 32 }),
    skeleton("burst:ske", "animation/celebration/burst", { x: 174, y: 22, scale: 0.4 }),
    label("level:lab", "Lv1", outlined(30), { x: 174, y: 24, width: 90, height: 40 }),
    progressBar("yellow"),
    rewardIcon("party_main_level_icon"),
  ]),
  button("shop", "orange", "i18n_388", {
    x: -222,
    bottom: 12,
    width: 220,
    height: 88,
    size: 30,
    icon: "images/icon/shop",
    pays: false,
  }),
  button("build", "green", "i18n_12499", {
    x: 116,
    bottom: 8,
    width: 436,
    height: 96,
    size: 32,
    cost: { icon: CREAM_IMAGE, text: "1" },
  }),
  ribbon("caption", "", { y: BOARD_SIZE.height / 2 + 10, width: 330, height: 60, size: 28, color: "purple" }),
]);

export default () =>
  partPage("party_main_view", [
    sprite("flags", `${PARTY_FOLDER}flags`, {
      top: TOP_SIZE.height - 12,
      pinned: true,
      width: 720,
      height: 104,
    }),
    stage,
    top,
    daily,
    board,
  ]);
