import { node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { halo } from "#kit/gear";
import { TILE_SIZE, TILE_WIDTH } from "#kit/items";
import { badge } from "#kit/panels";
import { starMarks } from "../mount/parts";

/** A senior wing in the list of its page. */
export default () =>
  node("personal_wing_senior_cell", { width: TILE_WIDTH + 18, height: TILE_WIDTH + 18 }, [
    { ...halo("select"), name: "select" },
    sprite("quality", "", TILE_SIZE),
    sprite("icon", "", { y: 4, width: 84, height: 84 }),
    starMarks("stars", { y: -42, size: 20 }),
    sprite("lock", "images/icon/lock", { width: 52, height: 52 }),
    badge("redpoint", { right: 2, top: 2, width: 34, height: 34 }),
    node("btn", { ...TILE_SIZE, components: [pressable()] }),
  ]);
