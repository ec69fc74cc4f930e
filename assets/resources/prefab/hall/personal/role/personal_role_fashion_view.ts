import { label, node, skeleton, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { card } from "#kit/panels";
import { table } from "#kit/windows";
import { SKILL_VIEW_SIZE } from "./personal_role_skill_view";

const CELL_SIZE = { width: 326, height: SKILL_VIEW_SIZE.height };

const cell = card("personal_role_fashion_item", CELL_SIZE, [
  sprite("quality:spr", "images/item/quality_4", { left: 10, width: 132, height: 132, y: 14 }),
  skeleton("role:ske", "", { x: -87, y: -34, scale: 0.62 }),
  node("show", { left: 12, width: 132, height: 150, y: 10, components: [pressable()] }),
  label("name:lab", "", "strong", { right: 14, top: 14, width: 160 }),
  label("bonus:lab", "", "gain", { right: 14, top: 48, width: 160, height: 60 }),
  button("wear:but", "green", "i18n_63", { right: 14, bottom: 14, width: 160, height: 72, size: 28 }),
]);

/** A gloop's costumes, side by side. */
export default () =>
  node("personal_role_fashion_view", SKILL_VIEW_SIZE, [
    table("list", cell, { ...SKILL_VIEW_SIZE, horizontal: true, values: { spacing: 12 } }),
  ]);
