import { type ItemCount, parseItems } from "../tables/items";
import type { TableRow } from "../tables/table_rows";

type Level = Pick<TableRow<"WestJourneyRewardsConfigData">, "DNTGHPBuffActiveMode" | "DNTGHPBuffKind">;

/** Line-up positions that have to be filled for a level's bonus, by the level's mode. */
const NEEDED_SLOTS: Readonly<Record<number, readonly number[] | undefined>> = {
  1: [1, 2, 4],
  2: [0, 1, 2, 3, 4, 5],
};

/** Kinds of bonuses that a level of the journey gives to a line-up. */
export function journeyBuffs(level: Level | undefined, lineup: readonly number[]): number[] {
  const isGranted = level && NEEDED_SLOTS[level.DNTGHPBuffActiveMode]?.every((place) => lineup[place]);
  return isGranted ? level.DNTGHPBuffKind.filter((kind) => kind !== 0) : [];
}

/**
 * Reward for a floor. Only half if the player has already won it in an earlier run. `best` is the highest
 * floor won there.
 */
export function floorGifts(
  { ID, DNTGReward }: Pick<TableRow<"WestJourneyRewardsConfigData">, "ID" | "DNTGReward">,
  best: number,
): ItemCount[] {
  const share = ID > best ? 1 : 0.5;
  return parseItems(DNTGReward)
    .map(({ itemId, count }) => ({ itemId, count: Math.floor(count * share) }))
    .filter(({ count }) => count > 0);
}
