/**
 * An addition to a property. Bonuses in the same area are added up. For attack, health and recovery, the
 * areas are then multiplied. For most other properties, they are added as well.
 */
export interface Bonus {
  prop: string;
  value: number;
  area: number;
}

/** Areas for bonuses whose tables don't specify one. */
export enum BonusArea {
  Stars = 4,
  /**
   * Attack that players keep because their stars gave more in an older version, see `star_bonus.ts`. No other bonus may
   * use this area for attack: it would be added again with each change, because the stored value counts as a bonus.
   */
  FormerStars = 24,
}

/** Parses "property:value:area", joined by "," or "|". The value may depend on a 1-based level. */
export function parseBonuses(text: string, level = 1): Bonus[] {
  const entries = text.match(/[A-Za-z]+:[^A-Za-z|]+/g) ?? [];
  return entries.map((entry) => {
    const [prop, value, area] = entry.split(":");
    return { prop, value: parseValue(value, level), area: Number.parseInt(area, 10) };
  });
}

/** Parses "property:value" strings, for bonuses that all have the same area. */
export const parseBonusesOfArea = (area: number, texts: readonly string[]): Bonus[] =>
  texts.flatMap((text) => parseBonuses(text)).map((bonus) => ({ ...bonus, area }));

/** Parses "5%", "0.05", or the four numbers of a curve over the level. */
function parseValue(text: string, level: number) {
  const numbers = text.split(",").map(Number.parseFloat);
  if (numbers.length === 1) return text.endsWith("%") ? numbers[0] / 100 : numbers[0];
  const [a, b, c, d = 0] = numbers;
  const steps = level - 1;
  return ((a + steps * d) * steps + b) / (1 + c * steps);
}
