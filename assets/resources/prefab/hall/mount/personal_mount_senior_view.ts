import { label, node, sprite } from "#kit/build";
import { badgedButton, button } from "#kit/buttons";
import { halo } from "#kit/gear";
import { TILE_WIDTH } from "#kit/items";
import { badge, inner, plate } from "#kit/panels";
import { outlined } from "#kit/text";
import { table } from "#kit/windows";
import mountItem from "./mount_item";
import { starMarks } from "./parts";
import { figureStage, nameBoard, PAGE_SIZE, starBonus, starSkill } from "./stages";

const LIST_SIZE = { width: TILE_WIDTH + 24, height: 466 };
const STAGE_SIZE = { width: PAGE_SIZE.width - LIST_SIZE.width - 12, height: 470 };

const cell = node("personal_mount_senior_cell", { width: TILE_WIDTH + 16, height: TILE_WIDTH + 4 }, [
  { ...halo("select_box"), name: "select_box" },
  mountItem(),
  badge("redpoint", { right: 2, top: 0, width: 34, height: 34 }),
]);

export default () =>
  node("personal_mount_senior_view", PAGE_SIZE, [
    inner("shelf", { left: 0, top: 2, width: LIST_SIZE.width, height: LIST_SIZE.height + 8 }),
    node("table_view", { left: 0, top: 8, width: LIST_SIZE.width, height: LIST_SIZE.height - 4 }, [
      table("common_table_view", cell, {
        width: LIST_SIZE.width,
        height: LIST_SIZE.height - 4,
        values: { PaddingUp: 6 },
      }),
    ]),
    figureStage("mountView", { right: 2, top: 4, ...STAGE_SIZE }, [
      nameBoard("namebg", "mount_name:lab", { y: STAGE_SIZE.height / 2 - 40, width: 370 }),
      starMarks("starContent", { y: STAGE_SIZE.height / 2 - 98, size: 42 }),
      sprite("type", "", { left: 20, top: 82, width: 62, height: 62 }),
      plate("locked", { bottom: 28, width: 220, height: 60 }, [
        sprite("sign", "images/icon/lock", { left: 12, width: 42, height: 42 }),
        label("text", "i18n_11789", outlined(25), { x: 22, width: 148, height: 40 }),
      ]),
      button("btn_equip", "green", "i18n_11771", { bottom: 22, width: 226, height: 78, size: 30 }),
    ]),
    node("infoContent", { top: 488, width: PAGE_SIZE.width, height: 274 }, [
      starSkill("skill", { top: 0, width: PAGE_SIZE.width, height: 196 }),
      starBonus("attr0", { bottom: 2, width: PAGE_SIZE.width }),
    ]),
    node("upgrade", { bottom: 22, width: PAGE_SIZE.width, height: 146 }, [
      { ...mountItem(), x: -190 },
      badgedButton("btnUpgrade", "green", "i18n_11782", {
        x: 62,
        width: 320,
        height: 108,
        size: 36,
        pays: true,
      }),
      label("maxLevel:lab", "i18n_11767", "heading", { width: 420 }),
    ]),
  ]);
