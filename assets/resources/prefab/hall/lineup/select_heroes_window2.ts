import type { NodeData } from "#engine/prefab";
import { node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { bottomSheet } from "#kit/panels";
import { page } from "#kit/windows";
import { gloopList } from "../personal/role/personal_role_cell";
import selectHeroesCell from "./select_heroes_cell";
import selectHeroesTopAid from "./select_heroes_top_aid";
import selectHeroesTopCell, { SLOT_SIZE } from "./select_heroes_top_cell";

/** Upper edge of the panel with the gloops to choose from. */
const SHEET_TOP = 520;
const BUTTON_OPTIONS = { bottom: 20, pinned: true, width: 328, height: 92 };

/** Three slots side by side. */
const slotRow = (name: string, top: number, cell: () => NodeData) =>
  node(
    name,
    { top, pinned: true, width: 688, height: SLOT_SIZE.height },
    [0, 1, 2].map((index) => ({ ...cell(), name: `place${index + 1}`, x: (index - 1) * 226 })),
  );

/** Slots on top, gloops to choose from below, and the buttons that save the line-up. */
export const lineupPage = (name: string, title: string, buttons: NodeData[]) =>
  page(name, title, {}, [
    sprite("topbg:spr", "images/hall/lineup/mount_lineup_bg", {
      top: 0,
      pinned: true,
      width: 720,
      height: 560,
    }),
    slotRow("main", 114, selectHeroesTopCell),
    slotRow("aid", 306, selectHeroesTopAid),
    bottomSheet("sheet", { top: SHEET_TOP }, [
      gloopList("list", selectHeroesCell(), { top: 26, bottom: 126 }),
      ...buttons,
    ]),
  ]);

export const saveButton = (text: string, x = 0) =>
  button("save:but", "green", text, { x, ...BUTTON_OPTIONS });

export const editButtons = [
  button("optimize:but", "blue", "i18n_7", { x: -176, ...BUTTON_OPTIONS }),
  saveButton("i18n_8", 176),
];

export default () => lineupPage("select_heroes_window2", "i18n_4", editButtons);
