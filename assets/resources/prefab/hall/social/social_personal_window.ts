import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";
import { table } from "#kit/windows";
import { friendsMenu, profileHeader, properties, visitButtons } from "./card_parts";

const PANEL_SIZE = { width: 688, height: 1150 };
const INNER_WIDTH = 632;
const ITEMS_SIZE = { width: INNER_WIDTH, height: 250 };
const BOARD_SIZE = { width: INNER_WIDTH, height: 430 };

const itemGroup = (name: string, title: string, options: { x: number; y: number; width: number }): NodeData =>
  node(name, { ...options, height: 110 }, [
    label("title:lab", title, "strong", { left: 10, y: 40, width: 150, height: 30 }),
    node("Layout", {
      bottom: 0,
      width: options.width,
      height: 78,
      components: [part("Layout", { alignX: "left", spacing: 4, countsScale: true })],
    }),
  ]);

const mount = node("mount", { x: 250, y: -60, width: 100, height: 110, active: false }, [
  label("title:lab", "i18n_11768", "strong", { y: 40, width: 110, height: 30 }),
  nineSlice("slot", "images/kit/slot", { y: -16, width: 78, height: 78 }),
  node("mount_item", { y: -16, width: 92, height: 92, scale: 0.66 }),
]);

/** A row of the player's gloops. Its component creates a "social_personal_role_item" for each gloop. */
const heroes = node("social_personal_role_cell", { width: INNER_WIDTH - 16, height: 206 }, [
  node("content", {
    scale: 0.92,
    width: 664,
    height: 206,
    components: [part("Layout", { alignX: "left", spacing: 0 })],
  }),
]);

export default () =>
  node("social_personal_window", DESIGN_SIZE, [
    panel("windowNode", PANEL_SIZE, [
      profileHeader("info", { top: 58 }),
      node("goods", { top: 254, ...ITEMS_SIZE }, [
        inner("board", ITEMS_SIZE),
        itemGroup("equip", "i18n_63", { x: -196, y: 58, width: 200 }),
        itemGroup("partner", "i18n_351", { x: 101, y: 58, width: 410 }),
        itemGroup("skill", "i18n_29", { x: -50, y: -60, width: 500 }),
        mount,
      ]),
      inner("board", { top: 516, ...BOARD_SIZE }),
      node("role", { top: 516, ...BOARD_SIZE }, [
        table("common_table_view", heroes, { width: BOARD_SIZE.width - 8, height: BOARD_SIZE.height - 12 }),
      ]),
      properties("prop", { top: 516, ...BOARD_SIZE }),
      button("change:but", "blue", "i18n_13845", { right: 28, top: 950, width: 140, height: 52 }),
      friendsMenu({ left: 28, bottom: 40 }),
      visitButtons({ right: 28, bottom: 50 }),
      ribbon("ribbon", "i18n_354", { width: 420, y: PANEL_SIZE.height / 2 + 2, color: "blue" }),
      roundButton("close:but", "close", { x: PANEL_SIZE.width / 2 - 22, y: PANEL_SIZE.height / 2 - 22 }),
    ]),
  ]);
