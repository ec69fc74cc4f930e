import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, node, skeleton, sprite } from "#kit/build";
import { roundButton, rowLayout } from "#kit/buttons";
import { bottomSheet, type InnerTone, inner, plate, ribbon } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fillScreen, wallpaper } from "#kit/windows";
import { gloopList, gloopRow } from "../personal/role/personal_role_cell";
import lineupItem, { SLOT_SIZE } from "./territory_lineup_item";
import { fightButton } from "./territory_parts";

/** Upper edge of the panel with the gloops to choose from. */
const SHEET_TOP = 560;
const SIDE_SIZE = { width: 340, height: 290 };

const slotRow = (name: string, y: number): NodeData[] =>
  [0, 1, 2].map((index) =>
    node(`${name}${index + 1}`, { x: (index - 1) * 114, y, ...SLOT_SIZE }, [lineupItem()]),
  );

/** One side of the fight, on a background of its own color. */
const side = (name: string, tone: InnerTone, extra: NodeData[] = []) =>
  node(name, SIDE_SIZE, [
    inner("ground", { width: SIDE_SIZE.width + 4, height: SIDE_SIZE.height + 10, tone }),
    ...extra,
    ...slotRow("f_main", 70),
    ...slotRow("f_aid", -72),
  ]);

/** The prize of the fight, above the player's gloops. */
const prizes = [
  ...[1, 2, 3].map((type) =>
    sprite(`lin_bbq${type}`, `images/farm/dish_${type}`, { y: 186, width: 128, height: 92, active: false }),
  ),
  skeleton("lin_farm:ske", "", { y: 146, scale: 0.6, active: false }),
];

const power = (name: string, x: number) => [
  sprite(`${name}_icon`, "images/icon/weapon", { x: x - 62, width: 38, height: 38 }),
  label(`${name}:lab`, "0", textStyles.gold, { x: x + 16, width: 110, height: 36 }),
];

export default () =>
  node("territory_lineup_window", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    wallpaper("background", "images/background/farm"),
    ribbon("ribbon", "i18n_4", { top: 14, pinned: true }),
    node("layout", { top: 180, pinned: true, width: 720, height: 290, components: [rowLayout(8)] }, [
      side("self_view", "leaf", prizes),
      side("other_view", "rose"),
    ]),
    plate("vs_bg", { top: 484, pinned: true, width: 520, height: 56 }, [
      ...power("self_fp", -140),
      label("versus", "VS", outlined(34), { width: 80, height: 46 }),
      ...power("other_fp", 140),
    ]),
    bottomSheet("sheet", { top: SHEET_TOP }, []),
    gloopList("list", gloopRow("territory_lineup_cell"), { top: SHEET_TOP + 26, bottom: 136 }),
    node("bottom_bg", { bottom: 10, pinned: true, width: 720, height: 120 }, [
      fightButton("btn_fight", { x: 40, width: 420, height: 104 }),
      roundButton("btn_close", "back", { left: 26, width: 84 }),
    ]),
  ]);
