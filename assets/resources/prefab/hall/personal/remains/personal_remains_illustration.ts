import { Prefab } from "#engine/prefab";
import { label, node, part, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { popUp, scrollArea } from "#kit/windows";

const CELL_SIZE = { width: 590, height: 660 };
const ITEM_SIZE = { width: 566, height: 136 };

const relicItem = (index: number) =>
  inner(`item${index + 1}`, { ...ITEM_SIZE, y: -146 - index * 144 }, [
    sprite("icon:spr", "", { left: 14, width: 104, height: 104 }),
    label("name:lab", "", "strong", { left: 133, y: 40, width: 240 }),
    label("state:lab", "", "quiet", { right: 16, y: 40, width: 150, align: "right" }),
    label("effect:lab", "", "quiet", { left: 133, y: -22, width: 408, height: 74, alignY: "top" }),
  ]);

/** A type of relic and its items. Anchored at its upper edge, because it can be folded. */
const cell = row("remains_illustration_cells", { ...CELL_SIZE, anchorY: 1 }, [
  node("title", { x: -80, y: -36, width: 400, height: 60 }, [
    sprite("icon:spr", "", { x: -160, width: 56, height: 56 }),
    label("name:lab", "", "heading", { left: 80, width: 320 }),
  ]),
  roundButton("btn_up", "minus", { x: 256, y: -36, width: 48 }),
  roundButton("btn_down", "plus", { x: 256, y: -36, width: 48 }),
  ...[0, 1, 2, 3].map(relicItem),
]);

const components = [part("personal_remains_illustration", { cell: new Prefab(cell) })];

export default () =>
  popUp(
    "personal_remains_illustration",
    "i18n_122",
    { width: 656, height: 960, ribbon: "blue", components },
    [scrollArea("list", { y: -18, width: 600, height: 850 })],
  );
