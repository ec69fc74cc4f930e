import { parseItems } from "#scripts/game_data/tables/items";

/** Items that are useless until a feature is unlocked, by its unlock key. */
const ITEMS_BY_FEATURE: Record<string, readonly number[]> = {
  TerritoryMine: [11070001, 11070002, 11070011],
  DungeonVillage: [11021003],
  ContractPos1: [11011003, 11011004],
  Artifact: [11022009, 11022010, 12000111, 12000119],
  Wings: [11014002, 12000117, 12000118],
  Mount: [11016001, 11016002],
  LegendGloopDraw: [11014003],
  // Not a feature: this key marks the stage by which players have a five-star mythic ring, which these items
  // awaken.
  RingAwakening: [11012003],
};

/** Returns the unlock keys of the features that a player needs to use everything in a pack. */
export function getRequiredFeatures(content: readonly string[]) {
  const itemIds = parseItems(content).map(({ itemId }) => itemId);
  return Object.keys(ITEMS_BY_FEATURE).filter((key) =>
    ITEMS_BY_FEATURE[key].some((itemId) => itemIds.includes(itemId)),
  );
}
