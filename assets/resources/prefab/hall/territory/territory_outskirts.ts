import { node } from "#kit/build";
import { fill } from "#kit/windows";
import {
  animatedFigure,
  blossoms,
  bush,
  createScenery,
  MIN_LAND_HEIGHT,
  spaceShares,
  tree,
} from "./territory_ground";

const { cottage: COTTAGE_SHARE, fire: FIRE_SHARE, farm: FARM_SHARE } = spaceShares;
const barn = createScenery("barn", 346, 262);
const wheat = createScenery("wheat", 340, 226);
const pond = createScenery("pond", 240, 116);

/** Scenery on both sides of a camp, for wide screens. */
export default () =>
  node("scenery", { width: 720, height: MIN_LAND_HEIGHT, components: [fill()] }, [
    barn(-700, 424, COTTAGE_SHARE, 1.15),
    animatedFigure("windmill", 0.12, 650, 400, COTTAGE_SHARE, 1.25),
    tree(-420, 400, COTTAGE_SHARE, 1.1),
    tree(430, 396, COTTAGE_SHARE),
    tree(-960, 430, COTTAGE_SHARE, 1.3),
    animatedFigure("cottage", 1, 890, 430, COTTAGE_SHARE, 0.56),
    tree(1000, 450, COTTAGE_SHARE, 1.2),
    pond(-690, 620, FIRE_SHARE, 1.3),
    bush(-880, 650, FIRE_SHARE, 1.2),
    wheat(705, 720, FIRE_SHARE, 1.15),
    bush(960, 620, FIRE_SHARE, 1.3),
    tree(-450, 690, 0.6),
    tree(-760, 900, FARM_SHARE, 1.4),
    tree(-940, 950, FARM_SHARE, 1.2),
    tree(-540, 930, FARM_SHARE, 1.1),
    bush(-420, 960, FARM_SHARE, 1.1),
    blossoms(-660, 970, FARM_SHARE),
    tree(460, 930, FARM_SHARE, 1.2),
    bush(620, 950, FARM_SHARE, 1.2),
    tree(820, 930, FARM_SHARE, 1.4),
    blossoms(720, 970, FARM_SHARE),
  ]);
