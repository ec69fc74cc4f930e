import { label, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { inner, plate } from "#kit/panels";
import { outlined } from "#kit/text";
import { table } from "#kit/windows";
import { starsOfFive } from "../../mount/parts";
import { figureStage, nameBoard, PAGE_SIZE } from "../../mount/stages";
import cell from "../../senior/personal_wing_senior_cell";
import skillView from "./personal_wing_senior_skill_view";

const LIST_SIZE = { width: 136, height: 466 };
const STAGE_SIZE = { width: PAGE_SIZE.width - LIST_SIZE.width - 12, height: 470 };
const WORN_WING_SIZE = { width: 104, height: 104 };

export default () =>
  node("personal_wing_senior_view", PAGE_SIZE, [
    inner("shelf", { left: 0, top: 2, width: LIST_SIZE.width, height: LIST_SIZE.height + 8 }),
    table("common_table_view", cell, {
      left: 0,
      top: 8,
      width: LIST_SIZE.width,
      height: LIST_SIZE.height - 4,
      values: { PaddingUp: 4, spacing: 4 },
    }),
    figureStage("wingView", { right: 2, top: 4, ...STAGE_SIZE }, [
      nameBoard("namebg", "back", { y: STAGE_SIZE.height / 2 - 40, width: 370 }),
      label("wing_name:lab", "", outlined(30), { y: STAGE_SIZE.height / 2 - 37, width: 260, height: 46 }),
      ...starsOfFive("stars", { y: STAGE_SIZE.height / 2 - 98, size: 42 }),
      plate("locked", { bottom: 28, width: 220, height: 60 }, [
        sprite("sign", "images/icon/lock", { left: 12, width: 42, height: 42 }),
        label("text", "i18n_11789", outlined(25), { x: 22, width: 148, height: 40 }),
      ]),
      node("worn", { right: 24, bottom: 50, ...WORN_WING_SIZE, components: [pressable()] }, [
        sprite("slot", "images/kit/slot", WORN_WING_SIZE),
        sprite("quality", "", WORN_WING_SIZE),
        sprite("icon", "", { y: 3, width: 78, height: 78 }),
        sprite("add", "images/icon/plus", { width: 48, height: 48, opacity: 140 }),
        label("state:lab", "", outlined(20), { y: -66, width: 150, height: 30 }),
      ]),
    ]),
    { ...skillView(), name: "skill_view", y: 224 - PAGE_SIZE.height / 2 },
  ]);
