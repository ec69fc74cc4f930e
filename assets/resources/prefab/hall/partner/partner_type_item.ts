import { node, sliced } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE } from "#kit/items";

const SIZE = { width: TILE, height: TILE };

export default () =>
  node("partner_type_item", { ...SIZE, components: [pressable()] }, [
    node("icon", SIZE),
    sliced("worn", "images/kit/chosen", { width: TILE + 8, height: TILE + 8 }),
  ]);
