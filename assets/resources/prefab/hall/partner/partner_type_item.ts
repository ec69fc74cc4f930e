import { node } from "#kit/build";
import { pressable } from "#kit/buttons";
import { halo } from "#kit/gear";
import { TILE_SIZE } from "#kit/items";

export default () =>
  node("partner_type_item", { ...TILE_SIZE, components: [pressable()] }, [
    halo("worn"),
    node("icon", TILE_SIZE),
  ]);
