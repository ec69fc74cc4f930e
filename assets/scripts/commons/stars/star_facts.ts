/** A star of a mount or a senior wing: what it adds, and the skill that it brings. */
export interface StarRow {
  OwnAttributes: readonly string[];
  Skill: number;
  UpgradeItem: string;
}

/** The stars that are reached, and those that are next; a star counts from 1, 0 is a locked mount. */
export function starsAround<Row extends StarRow>(rows: readonly Row[], star: number) {
  const current: Row | undefined = rows[star - 1];
  const next: Row | undefined = rows[star];
  return { current, next };
}
