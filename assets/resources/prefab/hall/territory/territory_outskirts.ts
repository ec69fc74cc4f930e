import { node } from "#kit/build";
import { fill } from "#kit/windows";
import { animatedFigure, blossoms, bush, MIN_LAND_HEIGHT, scenery, shares, tree } from "./territory_ground";

const { cottage: COTTAGE, fire: FIRE, farm: FARM } = shares;
const barn = scenery("barn", 346, 262);
const wheat = scenery("wheat", 340, 226);
const pond = scenery("pond", 240, 116);

/** Scenery on both sides of a camp, for wide screens. */
export default () =>
  node("scenery", { width: 720, height: MIN_LAND_HEIGHT, components: [fill()] }, [
    barn(-700, 424, COTTAGE, 1.15),
    animatedFigure("windmill", 0.12, 650, 400, COTTAGE, 1.25),
    tree(-420, 400, COTTAGE, 1.1),
    tree(430, 396, COTTAGE),
    tree(-960, 430, COTTAGE, 1.3),
    animatedFigure("cottage", 1, 890, 430, COTTAGE, 0.56),
    tree(1000, 450, COTTAGE, 1.2),
    pond(-690, 620, FIRE, 1.3),
    bush(-880, 650, FIRE, 1.2),
    wheat(705, 720, FIRE, 1.15),
    bush(960, 620, FIRE, 1.3),
    tree(-450, 690, 0.6),
    tree(-760, 900, FARM, 1.4),
    tree(-940, 950, FARM, 1.2),
    tree(-540, 930, FARM, 1.1),
    bush(-420, 960, FARM, 1.1),
    blossoms(-660, 970, FARM),
    tree(460, 930, FARM, 1.2),
    bush(620, 950, FARM, 1.2),
    tree(820, 930, FARM, 1.4),
    blossoms(720, 970, FARM),
  ]);
