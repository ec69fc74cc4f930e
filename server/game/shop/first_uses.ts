import { parseItems } from "#scripts/game_data/tables/items";

/** By the key that unlocks a feature: the items that are of no use before. */
const FEATURES: Record<string, readonly number[]> = {
  TerritoryMine: [11070001, 11070002, 11070011],
  DungeonVillage: [11021003],
  ContractPos1: [11011003, 11011004],
  Artifact: [11022009, 11022010, 12000111, 12000119],
  Wings: [11014002, 12000117, 12000118],
  Mount: [11016001, 11016002],
  LegendGloopDraw: [11014003],
  // Nothing opens then: by that stage players have a mythic ring with five stars, which these awaken.
  RingAwakening: [11012003],
};

/** The features that a player needs to use all of a pack, by their keys. */
export function featuresFor(content: readonly string[]) {
  const inside = parseItems(content).map(({ itemId }) => itemId);
  return Object.keys(FEATURES).filter((key) => FEATURES[key].some((itemId) => inside.includes(itemId)));
}
