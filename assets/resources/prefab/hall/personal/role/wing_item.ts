import { stars } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { outlined } from "#kit/text";

const SIZE = { width: 92, height: 92 };

/** Content of the slot for a gloop's wings. */
export const wingParts = () => [
  sprite("quality", "", SIZE, [
    sprite("icon", "", { width: 62, height: 62, y: 3 }),
    label("level:lab", "", outlined(20), { y: -30, width: 84, height: 24 }),
  ]),
  stars("starContent", 5, { y: -34, size: 18 }),
  sprite("lock", "images/icon/lock", { width: 52, height: 52, active: false }),
  badge("redpoint", { x: 36, y: 36, width: 34, height: 34, active: false }),
  node("btn", { ...SIZE, components: [pressable()] }),
];

export default () => node("wing_item", SIZE, wingParts());
