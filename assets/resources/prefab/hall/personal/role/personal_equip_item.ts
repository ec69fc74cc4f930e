import { node } from "#kit/build";
import { pressable } from "#kit/buttons";
import { halo } from "#kit/gear";
import { TILE_SIZE } from "#kit/items";
import { badge } from "#kit/panels";

const SIZE = { width: TILE_SIZE, height: TILE_SIZE };

export default () =>
  node("personal_equip_item", SIZE, [
    halo("select"),
    node("item", SIZE),
    badge("redpoint", { x: 46, y: 46, width: 36, height: 36, active: false }),
    node("btn", { ...SIZE, components: [pressable()] }),
  ]);
