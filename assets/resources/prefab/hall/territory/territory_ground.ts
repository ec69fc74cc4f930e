import type { ComponentData, NodeData } from "#engine/prefab";
import { type NodeOptions, node, part, sprite } from "#kit/build";
import { fill } from "#kit/windows";

const TERRITORY_FOLDER = "images/territory/";
/** Height of a camp on the shortest screen, for which it is designed. */
export const MIN_LAND_HEIGHT = 1148;

/** Position below the camp's upper edge. On taller screens, `share` of the additional space is above it. */
export const landPosition = (top: number, share: number, ...components: ComponentData[]) => ({
  y: MIN_LAND_HEIGHT / 2 - top,
  components: [part("territory_place", { share, further: top - share * MIN_LAND_HEIGHT }), ...components],
});

/** Share of the additional space on taller screens that is above each part. */
export const spaceShares = { hills: 0.22, cottage: 0.3, fire: 0.5, farm: 0.78, street: 1 } as const;
const { hills: HILLS_SHARE, cottage: COTTAGE_SHARE, street: STREET_SHARE } = spaceShares;

/** An image that is repeated across the whole screen, positioned by its upper edge. */
const tiledStrip = (image: string, height: number, { y, components }: ReturnType<typeof landPosition>) =>
  sprite(image, TERRITORY_FOLDER + image, {
    y,
    left: 0,
    right: 0,
    pinned: true,
    width: 720,
    height,
    anchorY: 1,
    mode: "tiled",
    components,
  });

const lane = (x: number, height: number, options: NodeOptions) =>
  sprite("lane", `${TERRITORY_FOLDER}lane`, { ...options, x, width: 128, height, anchorY: 1, mode: "tiled" });

/** A plant, positioned by its foot. */
const plant = (image: string, width: number, height: number, scale: number, options: NodeOptions) =>
  sprite(image, TERRITORY_FOLDER + image, {
    ...options,
    width: width * scale,
    height: height * scale,
    anchorY: 0.08,
  });

type SceneryPosition = [x: number, top: number, share: number, scale?: number];
export const createScenery =
  (image: string, width: number, height: number) =>
  (...[x, top, share, scale = 1]: SceneryPosition): NodeData =>
    plant(image, width, height, scale, { x, ...landPosition(top, share) });

export const tree = createScenery("tree", 128, 166);
export const bush = createScenery("bush", 132, 72);
export const blossoms = createScenery("blossoms", 160, 60);

export const animatedFigure = (
  figure: string,
  speed: number,
  ...[x, top, share, scale = 1]: SceneryPosition
) =>
  node(figure, {
    x,
    scale,
    ...landPosition(top, share, part("Skeleton", { path: `animation/farm/${figure}`, speed })),
  });

export const countryside = [
  tiledStrip("meadow", 1900, landPosition(330, HILLS_SHARE)),
  tiledStrip("hills", 550, landPosition(-194, HILLS_SHARE)),
];

/** The camp's scenery, from the hills to the street along its lower edge. */
export const ground = [
  ...countryside,
  node("outskirts", {
    width: 720,
    height: MIN_LAND_HEIGHT,
    components: [fill(), part("territory_outskirts")],
  }),
  lane(-106, 646, landPosition(484, 0.8)),
  tiledStrip("road", 132, landPosition(990, STREET_SHARE)),
  lane(-4, 200, landPosition(396, COTTAGE_SHARE)),
  animatedFigure("cottage", 1, -4, 396, COTTAGE_SHARE, 0.7),
  tree(150, 384, COTTAGE_SHARE, 0.8),
  bush(330, 470, 0.4),
  bush(-318, 668, 0.62),
  blossoms(250, 668, 0.62),
  // Plants that are behind the farm if there is little space.
  bush(70, 690, 0.64, 0.9),
  blossoms(80, 962, 0.9),
  bush(310, 964, 0.9),
  bush(-290, 964, 0.9, 0.9),
];

/** Plants on parts of the camp where nothing has been built yet. */
const wildPlants = (x: number, y: number, scale = 1) => plant("wilds", 260, 172, scale, { x, y });
const wildTree = (x: number, y: number, scale = 1) => plant("tree", 128, 166, scale, { x, y });
export const wilds = {
  farm: [wildTree(-78, 26), wildTree(66, 40, 0.8), wildPlants(0, -100)],
  crops: [
    wildTree(-150, 60, 0.9),
    wildTree(140, 50, 1.1),
    wildTree(20, 70, 0.8),
    wildPlants(110, -60, 0.8),
    wildPlants(-120, -96, 0.9),
    wildPlants(0, -110),
  ],
};
