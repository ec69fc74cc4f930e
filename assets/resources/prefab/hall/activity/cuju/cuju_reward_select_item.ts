import { label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { itemCell } from "#kit/items";

const SIZE = { width: 140, height: 112 };

/** A grand prize, and the number of times it was won. */
export default () =>
  node("cuju_reward_select_item", SIZE, [
    itemCell("item", { components: [part("reward_item")] }),
    sprite("lock", "images/icon/lock", { x: 42, y: 40, width: 42, height: 42 }),
    label("left", "", "strong", { y: -73, width: 120, height: 30 }),
    nineSlice("chosen", "images/kit/chosen", { width: 124, height: 124, active: false }),
    node("pick:but", { ...SIZE, components: [pressable()] }),
  ]);
