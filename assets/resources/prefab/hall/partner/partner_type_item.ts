import { node } from "#kit/build";
import { pressable } from "#kit/buttons";
import { halo } from "#kit/gear";
import { TILE_SIZE } from "#kit/items";

const SIZE = { width: TILE_SIZE, height: TILE_SIZE };

export default () =>
  node("partner_type_item", { ...SIZE, components: [pressable()] }, [halo("worn"), node("icon", SIZE)]);
