import { node, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { halo } from "#kit/gear";
import { badge, inner } from "#kit/panels";
import { table } from "#kit/windows";
import { starMarks } from "./parts";
import cell from "./personal_mount_equip_cell";
import { roundIconButton } from "./personal_mount_equip_item";
import { PAGE_SIZE, starBonus, starSkill } from "./stages";

const SLOT_SIZE = { width: 112, height: 112 };
const SHELF_SIZE = { width: PAGE_SIZE.width, height: 240 };
const LIST_SIZE = { width: PAGE_SIZE.width - 12, height: 212 };
const BUTTON_OPTIONS = { bottom: 24, width: 330, height: 100, size: 34 };

const slot = (index: number) =>
  node(`battle_item${index}`, { x: (index - 2) * 190, y: 20, scale: 1.28, ...SLOT_SIZE }, [
    { ...halo("select"), name: "select" },
    sprite("slot", "images/kit/slot", SLOT_SIZE),
    sprite("quality", "", SLOT_SIZE, [
      sprite("icon", "", { y: 4, width: 78, height: 78 }),
      starMarks("stars", { y: -32, size: 20 }),
    ]),
    sprite("add", "images/icon/plus", { width: 50, height: 50, opacity: 130 }),
    sprite("lock", "images/icon/lock", { width: 52, height: 52 }),
    sprite("type", "", { x: -40, y: 40, width: 44, height: 44 }),
    node("btn", { ...SLOT_SIZE, components: [pressable()] }),
    roundIconButton("sub", "minus"),
    badge("redpoint", { x: 48, y: 48, width: 34, height: 34 }),
  ]);

export default () =>
  node("personal_mount_equip_view", PAGE_SIZE, [
    inner("shelf", { top: 2, ...SHELF_SIZE, tone: "violet" }),
    node("battle_content", { top: 2, ...SHELF_SIZE }, [slot(1), slot(2), slot(3)]),
    roundButton("btn_help", "info", { right: 20, bottom: 40, width: 68 }),
    inner("board", { top: 252, width: PAGE_SIZE.width, height: LIST_SIZE.height + 12 }),
    table("common_table_view", cell, { top: 258, ...LIST_SIZE, values: { PaddingUp: 16 } }),
    node("infoContent", { top: 488, width: PAGE_SIZE.width, height: 294 }, [
      starSkill("skill", { top: 0, width: PAGE_SIZE.width, height: 214 }),
      starBonus("attr0", { bottom: 2, width: PAGE_SIZE.width }),
    ]),
    // These two buttons replace each other. `pays` prevents a double tap from pressing both.
    button("btn_equip", "green", "i18n_63", { ...BUTTON_OPTIONS, pays: true }),
    button("btn_unequip", "red", "i18n_832", { ...BUTTON_OPTIONS, pays: true }),
    button("btn_get", "blue", "i18n_12237", BUTTON_OPTIONS),
  ]);
