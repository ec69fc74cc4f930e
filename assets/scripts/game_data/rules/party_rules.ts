import type { PartyLevel } from "../tables/event_tables";
import type { TableRow } from "../tables/table_rows";

export type CakeLevel = TableRow<"ServerLevelRewardData">;

/** Whose reward a player claims. */
export enum PartyClaim {
  Own = 0,
  Server = 1,
}

/** The party level that a score is worth. */
export function partyLevelAt(levels: readonly PartyLevel[], score: number) {
  return levels.findLast(({ experience }) => experience <= score)?.ID ?? 1;
}

/** What has become of everybody's cake. */
export function cakeLevelAt(cakes: readonly CakeLevel[], progress: number): CakeLevel | undefined {
  return cakes.findLast(({ serverLevel }) => serverLevel <= progress) ?? cakes[0];
}

/** Only somebody who eats from a cake that has grown on can be sure that there is enough for all. */
export const isCakeServed = (cake: CakeLevel | undefined, progress: number) =>
  cake !== undefined && cake.serverLevel < progress;
