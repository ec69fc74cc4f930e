import { label, node, sprite } from "#kit/build";
import { TILE_SIZE } from "#kit/items";
import { outlined } from "#kit/text";
import { starUpWindow } from "./star_up";

export default () =>
  starUpWindow(
    "personal_mount_senior_pop_window",
    node("mount", { y: 40, scale: 1.5 }, [node("mountItem")]),
    [
      node("next", { y: -410, ...TILE_SIZE }, [
        sprite("quality", "images/item/quality_1", TILE_SIZE),
        sprite("icon", "", { y: 3, width: 78, height: 78 }),
        label("count:lab", "", outlined(21), { y: -38, width: 100, height: 28 }),
      ]),
    ],
  );
