import { type ItemCount, parseItems } from "../tables/items";
import type { TableRow } from "../tables/table_rows";

type Level = Pick<TableRow<"WestJourneyRewardsConfigData">, "DNTGHPBuffActiveMode" | "DNTGHPBuffKind">;

/** Line-up slots that have to be filled for a level's bonus, by the level's mode. */
const NEEDED_SLOTS: Readonly<Record<number, readonly number[] | undefined>> = {
  1: [1, 2, 4],
  2: [0, 1, 2, 3, 4, 5],
};

/** Returns the kinds of bonuses that a level of the journey gives to a line-up. */
export function getJourneyBuffs(level: Level | undefined, lineup: readonly number[]): number[] {
  const isGranted = level && NEEDED_SLOTS[level.DNTGHPBuffActiveMode]?.every((slot) => lineup[slot]);
  return isGranted ? level.DNTGHPBuffKind.filter((kind) => kind !== 0) : [];
}

/**
 * Returns the reward for a floor: only half of it up to `bestFloor`, the highest floor that the player has won in
 * earlier runs.
 */
export function getFloorRewards(
  { ID, DNTGReward }: Pick<TableRow<"WestJourneyRewardsConfigData">, "ID" | "DNTGReward">,
  bestFloor: number,
): ItemCount[] {
  const share = ID > bestFloor ? 1 : 0.5;
  return parseItems(DNTGReward)
    .map(({ itemId, count }) => ({ itemId, count: Math.floor(count * share) }))
    .filter(({ count }) => count > 0);
}
