import type { PartyLevel } from "../tables/event_tables";
import type { TableRow } from "../tables/table_rows";

export type CakeLevel = TableRow<"ServerLevelRewardData">;

/** Whose reward a player claims. */
export enum PartyClaim {
  Own = 0,
  Server = 1,
}

export function getPartyLevel(levels: readonly PartyLevel[], score: number) {
  return levels.findLast(({ experience }) => experience <= score)?.ID ?? 1;
}

/** Returns the level that the players' shared cake has reached; at least the first one. */
export function getCakeLevel(cakes: readonly CakeLevel[], progress: number): CakeLevel | undefined {
  return cakes.findLast(({ serverLevel }) => serverLevel <= progress) ?? cakes[0];
}

/**
 * Whether players can claim the reward for a level of the cake. `progress` must exceed the level's
 * `serverLevel`, not only reach it.
 */
export const canClaimCake = (cake: CakeLevel | undefined, progress: number) =>
  cake !== undefined && cake.serverLevel < progress;
