import type { TableRow } from "../tables/table_rows";

/** The two treasuries, which alternate. */
export enum TreasuryBarType {
  common = 1,
  super = 2,
}

export type TreasuryBar = TableRow<"BaoKuProgressData">;
export type TreasuryReward = TableRow<"BaoKuRewardPoolData">;

/**
 * Returns the row of the round in which the next draw takes place, and the number of draws already made in
 * it. Undefined after the last round.
 */
export function findTreasuryRound(bars: readonly TreasuryBar[], draws: number) {
  let before = 0;
  for (const cfg of bars) {
    if (draws < before + cfg.setTimes) return { cfg, count: draws - before };
    before += cfg.setTimes;
  }
  return undefined;
}

export const getWeight = (type: TreasuryBarType, { NormalWeight, SeniorWeight }: TreasuryReward) =>
  type === TreasuryBarType.super ? SeniorWeight : NormalWeight;
