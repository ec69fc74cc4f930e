/** A star of a mount or a senior wing, with its bonuses and its skill. */
export interface StarRow {
  OwnAttributes: readonly string[];
  Skill: number;
  UpgradeItem: string;
}

/** Returns the rows of the current and of the next star. `star` is 1-based; 0 is a locked mount or wing. */
export function getCurrentAndNextStar<Row extends StarRow>(rows: readonly Row[], star: number) {
  const current: Row | undefined = rows[star - 1];
  const next: Row | undefined = rows[star];
  return { current, next };
}
