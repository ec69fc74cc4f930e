import { Prefab } from "#engine/prefab";
import { label, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { outlined } from "#kit/text";
import { FARM_FOLDER, figure, prompt } from "./farm_parts";

const SIZE = { width: 230, height: 230 };
/** Height of the animal's feet. */
const GROUND_Y = -62;

const tip = prompt(
  "territory_farm_land_tip",
  { plant: "images/item/item_11210101", harvest: "images/icon/harvest" },
  { x: -60, y: 84, scale: 1.1 },
);

/** The part of the farm where eggs hatch. */
export default () =>
  node(
    "territory_farm_land_item",
    { ...SIZE, components: [part("territory_farm_land_item", { landTip: new Prefab(tip) })] },
    [
      node("land", SIZE, [
        sprite("nest", "images/territory/nest", { y: GROUND_Y, width: 200, height: 91 }),
        figure("crop", { y: GROUND_Y, scale: 0.9 }),
        figure("dan", { y: GROUND_Y, scale: 0.9 }),
        figure("cropChange", { y: GROUND_Y, scale: 1.1, path: "animation/farm/sparkles" }),
        sprite("isLock", "images/icon/lock", { y: GROUND_Y + 10, width: 70, height: 70, active: false }),
        node("soil", { ...SIZE, components: [pressable(1)] }),
        sprite("tip", `${FARM_FOLDER}bubble`, { x: 72, y: 84, width: 86, height: 86, active: false }, [
          sprite("wheel", "images/icon/wheel", { y: 6, width: 48, height: 48 }),
          label("count:lab", "", outlined(22), { x: 24, y: -16, width: 44, height: 28 }),
        ]),
        node("t", { x: 72, y: 84, width: 86, height: 86, active: false, components: [pressable(1)] }),
      ]),
    ],
  );
