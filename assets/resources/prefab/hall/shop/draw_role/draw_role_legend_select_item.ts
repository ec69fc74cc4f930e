import { label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { itemCell, TILE_SIZE, TILE_WIDTH } from "#kit/items";

/** A legend to choose. It has different marks while it is selected and once it is confirmed. */
export default () =>
  node("draw_role_legend_select_item", TILE_SIZE, [
    nineSlice("selected", "images/kit/frame_yellow", {
      width: TILE_WIDTH + 16,
      height: TILE_WIDTH + 16,
      active: false,
    }),
    itemCell("reward_item"),
    nineSlice("equip", "images/kit/ribbon_green", { y: 50, width: 118, height: 38, active: false }, [
      label("text:lab", "i18n_13604", "brightTiny", { y: 3, width: 84, height: 26 }),
    ]),
    nineSlice("lock", "images/kit/dark", { width: TILE_WIDTH - 6, height: TILE_WIDTH - 6, active: false }, [
      sprite("sign", "images/icon/lock", { width: 60, height: 60 }),
    ]),
    node("btn", { ...TILE_SIZE, components: [pressable()] }),
  ]);
