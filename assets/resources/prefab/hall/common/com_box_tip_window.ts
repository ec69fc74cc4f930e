import { label, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { blocker, inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const WIDTH = 560;
const TILE_WIDTH = 112;
const GAP = 18;
const LIST_SIZE = { width: WIDTH - 72, height: TILE_WIDTH + 2 * GAP };

const tile = (index: number) =>
  sprite(
    `item${index}:but`,
    "images/item/quality_1",
    { x: (index - 2) * 150, width: TILE_WIDTH, height: TILE_WIDTH, components: [pressable()] },
    [
      sprite("icon:spr", "", { width: 76, height: 76, y: 4 }),
      label("count:lab", "", "brightSmall", { y: -37, width: 96, height: 28, align: "right" }),
    ],
  );

const row = node("com_box_tip_cell", { width: LIST_SIZE.width, height: TILE_WIDTH }, [1, 2, 3].map(tile));

/** Shows the items in a box. High enough for one row; the window adds space for more. */
export default () =>
  popUp(
    "com_box_tip_window",
    "i18n_376",
    { width: WIDTH, height: 470, behind: [blocker("block", { width: 1440, height: 2560 })] },
    [
      node("glow", { top: 92, width: 150, height: 150 }),
      sprite("box:spr", "images/event/chest_3_closed", { top: 84, width: 168, height: 168 }),
      inner("content_bg", { bottom: 32, ...LIST_SIZE }, [
        table("list", row, { ...LIST_SIZE, values: { spacing: GAP } }),
      ]),
    ],
  );
