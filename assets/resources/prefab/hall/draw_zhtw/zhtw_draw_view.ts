import type { NodeData } from "#engine/prefab";
import { counter } from "#kit/bars";
import { node, part, sprite } from "#kit/build";
import { badge, card } from "#kit/panels";
import { fill, tabs } from "#kit/windows";
import recorder from "#prefab/settings/byte_record_node";
import { altar, drawButtons, POOL_NAMES, poolLevel } from "../draw/parts";

const SIZE = { width: 720, height: 880 };
const CARD_SIZE = { width: 696, height: 156 };
const TICKET_IDS = [11024102, 11024103, 11024101];

const pool = (name: string, index: number): NodeData =>
  node(`pool${index + 1}`, { x: 720 * index, ...SIZE, top: 0, bottom: 0, pinned: true }, [
    altar("altar", name, { y: 90, components: [part("Align", { centerY: "10%" })] }),
    poolLevel("progress", { bottom: 190, pinned: true }),
    card(
      "card",
      { ...CARD_SIZE, bottom: 14, pinned: true },
      drawButtons("zhtw_draw_button", CARD_SIZE.width - 16),
    ),
  ]);

const ticket = (itemId: number, index: number): NodeData =>
  counter(`ticket${index + 1}`, { itemId, x: 250, top: 64, pinned: true, width: 170 });

const BADGE_OPTIONS = { x: 74, y: 26, width: 32, height: 32, active: false };
const tabMarks = () => [
  sprite("lock", "images/icon/lock", { x: 66, y: 12, width: 36, height: 36 }),
  badge("redpoint", { ...BADGE_OPTIONS, components: [part("red_dot_comp")] }),
];

const tabTitles = ["i18n_63", "i18n_29", "i18n_351"];

/** The shop's page for drawing gear, skills and pets, between the shop's tabs and the hall's tab bar. */
export default () =>
  node("zhtw_draw_view", { ...SIZE, components: [fill()] }, [
    node("content", { ...SIZE, top: 0, bottom: 0, pinned: true }, POOL_NAMES.map(pool)),
    tabs("pools", tabTitles, { top: -23, pinned: true, tabWidth: 190, tabExtras: tabMarks }),
    node("tickets", { ...SIZE, components: [fill()] }, TICKET_IDS.map(ticket)),
    { ...recorder(), name: "record", x: -300, y: 352 },
  ]);
