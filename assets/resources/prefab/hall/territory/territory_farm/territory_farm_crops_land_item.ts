import { Prefab } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { outlined } from "#kit/text";
import { FARM_FOLDER, figure, prompt } from "./farm_parts";

const SIZE = { width: 176, height: 150 };
const SOIL_OPTIONS = { y: -34, width: 174, height: 82 };
/** Height at which crops grow. */
const CROPS_Y = -36;

const tip = prompt(
  "territory_farm_crops_land_tip",
  {
    plant: "images/icon/seeds",
    water: "images/icon/water",
    pest: `${FARM_FOLDER}pest`,
    harvest: "images/icon/harvest",
    steal: "images/icon/steal",
  },
  { x: 62, y: 42 },
);

const bug = (name: string, x: number, y: number, scaleX: number) =>
  sprite(name, `${FARM_FOLDER}pest`, { x, y, width: 44, height: 38, scaleX });

/** A plot of a farm: the soil, the crop, and the crop's problems. */
export default () =>
  node(
    "territory_farm_crops_land_item",
    { ...SIZE, components: [part("territory_farm_crops_land_item", { cropLandTip: new Prefab(tip) })] },
    [
      node("root", SIZE, [
        sprite("dry", `${FARM_FOLDER}plot_ploughed`, SOIL_OPTIONS),
        sprite("wet", `${FARM_FOLDER}plot_wet`, { ...SOIL_OPTIONS, active: false }),
        figure("land", { y: CROPS_Y, scale: 0.5 }),
        figure("crop", { y: CROPS_Y, scale: 0.7 }),
        figure("dan", { y: CROPS_Y, scale: 0.7 }),
        node("pests", { ...SIZE, active: false }, [bug("left", -50, -24, 1), bug("right", 44, -44, -1)]),
        figure("cropChange", { y: CROPS_Y, scale: 0.8, path: "animation/farm/sparkles" }),
        sprite("robbed", "images/icon/steal", { x: -62, y: -52, width: 42, height: 42, active: false }),
        nineSlice("clock", "images/kit/pill", { y: -50, width: 112, height: 30, active: false }, [
          label("time:lab", "", outlined(18), { width: 100, height: 24 }),
        ]),
        node("soil", { ...SIZE, components: [pressable(1)] }),
      ]),
    ],
  );
