import { node } from "#kit/build";
import { pressable } from "#kit/buttons";
import { halo } from "#kit/gear";
import { TILE } from "#kit/items";

const SIZE = { width: TILE, height: TILE };

export default () =>
  node("partner_type_item", { ...SIZE, components: [pressable()] }, [halo("worn"), node("icon", SIZE)]);
