import { Prefab } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, node, part, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner, row } from "#kit/panels";
import { flat, outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const HEIGHT = 730;
const BOARD_SIZE = { width: WIDTH - 56, height: 508 };
const TILE_WIDTH = 104;
const MERGER_SIZE = { width: BOARD_SIZE.width - 24, height: 116 };

const itemTile = (y = 0) => [
  sprite("quality:spr", "images/item/quality_1", { y, width: TILE_WIDTH, height: TILE_WIDTH }),
  sprite("icon:spr", "", { y: y + 3, width: 68, height: 68 }),
];

const levelItem = node("items_upgrade_item", { width: 164, height: 152 }, [
  ...itemTile(22),
  node("levels", { y: -54, width: 160, height: 36, components: [rowLayout(6)] }, [
    label("level1:lab", "1", "strong"),
    sprite("arrow", "images/icon/arrow_right", { width: 30, height: 30 }),
    label("level2:lab", "2", flat(30, palette.gain, 700)),
  ]),
]);

const mergerItem = row("items_syn_item", MERGER_SIZE, [
  node("from", { left: 6, width: TILE_WIDTH, height: TILE_WIDTH }, itemTile()),
  label("max:lab", "i18n_20", outlined(24), { x: -24, y: 26, width: 190 }),
  bar("copies", { x: -24, y: -18, width: 200, height: 36, color: "green", text: "" }),
  sprite("arrow", "images/icon/arrow_right", { x: 116, width: 44, height: 44 }),
  node("into", { right: 6, width: TILE_WIDTH, height: TILE_WIDTH }, [
    ...itemTile(),
    label("count:lab", "", outlined(21), { x: 2, y: -36, width: 92, height: 28, align: "right" }),
  ]),
]);

const createLayout = (type: "grid" | "column") =>
  part("Layout", { type, spacing: 10, columns: 3, padding: 12 });

const prefabs = { levelItem: new Prefab(levelItem), mergerItem: new Prefab(mergerItem) };
const components = [part("items_upgrade_window", prefabs)];

export default () =>
  popUp(
    "items_upgrade_window",
    "i18n_21",
    { width: WIDTH, height: HEIGHT, ribbon: "green", hideClose: true, components },
    [
      inner("board", { top: 60, ...BOARD_SIZE }),
      node("levels", { top: 60, ...BOARD_SIZE, components: [createLayout("grid")] }),
      node("mergers", { top: 60, ...BOARD_SIZE, components: [createLayout("column")] }),
      label("page:lab", "", "quiet", { right: 30, bottom: 62, width: 80, align: "right" }),
      button("btn_ok", "green", "i18n_27", { bottom: 38, width: 270, height: 92 }),
      button("btn_next", "blue", "i18n_474", { bottom: 38, width: 270, height: 92 }),
    ],
  );
