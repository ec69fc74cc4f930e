import { node, sliced } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE } from "#kit/items";
import { badge } from "#kit/panels";

const SIZE = { width: TILE, height: TILE };

export default () =>
  node("personal_equip_item", SIZE, [
    node("item", SIZE),
    sliced("select", "images/kit/chosen", { width: TILE + 8, height: TILE + 8 }),
    badge("redpoint", { x: 46, y: 46, width: 36, height: 36, active: false }),
    node("btn", { ...SIZE, components: [pressable()] }),
  ]);
