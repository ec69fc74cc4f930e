import { label, sprite } from "#kit/build";
import { row } from "#kit/panels";

const SIZE = { width: 338, height: 64 };

export default () =>
  row("personal_role_prop_item", SIZE, [
    sprite("icon:spr", "", { left: 10, width: 40, height: 40, y: 2 }),
    label("name:lab", "", "quiet", { left: 54, width: 170, height: 50, y: 2 }),
    label("value:lab", "", "strong", { right: 12, width: 98, align: "right", y: 2 }),
  ]);
