import { node } from "#kit/build";
import { pressable } from "#kit/buttons";
import { halo } from "#kit/gear";
import { TILE_SIZE } from "#kit/items";
import { badge } from "#kit/panels";

export default () =>
  node("personal_equip_item", TILE_SIZE, [
    halo("select"),
    node("item", TILE_SIZE),
    badge("redpoint", { x: 46, y: 46, width: 36, height: 36, active: false }),
    node("btn", { ...TILE_SIZE, components: [pressable()] }),
  ]);
