import { label, node, sprite } from "#kit/build";
import { badgedButton } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { outlined } from "#kit/text";
import { PAGE_SIZE, starBonus, starSkill } from "../../mount/stages";

const VIEW_SIZE = { width: PAGE_SIZE.width, height: 448 };
export default () =>
  node("personal_wing_senior_skill_view", VIEW_SIZE, [
    starSkill("skill", { top: 0, width: VIEW_SIZE.width, height: 204 }),
    starBonus("attr", { top: 214, width: VIEW_SIZE.width }),
    node("cost", { x: -190, bottom: 28, ...TILE_SIZE }, [
      sprite("quality", "images/item/quality_1", TILE_SIZE),
      sprite("icon", "", { y: 3, width: 82, height: 82 }),
      label("count:lab", "", outlined(21), { y: -38, width: 100, height: 28 }),
    ]),
    badgedButton("btnUpgrade", "green", "i18n_10420", {
      x: 62,
      bottom: 28,
      width: 320,
      height: 108,
      size: 36,
      pays: true,
    }),
    label("maxLevel", "i18n_11767", "heading", { bottom: 64, width: 420 }),
  ]);
