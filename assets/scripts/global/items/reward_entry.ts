/** An item and its count. */
export interface RewardEntry {
  /** Item ID. A string if it comes from a text such as "11011001:500". */
  item: number | string;
  count?: number;
  level?: number;
}

/**
 * A reward as written in tables and responses: a string such as "11011001:500", also with a comma or
 * semicolon, or an object.
 */
export type RewardSource =
  string | { item?: number | string; itemId?: number | string; count?: number; level?: number };

export function parseReward(source: RewardSource): RewardEntry {
  if (typeof source === "string") {
    const separator = [":", ","].find((character) => source.includes(character)) ?? ";";
    const [item, count] = source.split(separator);
    return { item, count: Number(count) || 0 };
  }
  const { item, itemId, count, level } = source;
  return { item: item ?? itemId ?? 0, count, level };
}

/** Value of an item in a response: its count, or a pair of item ID and count as a list or object. */
type Received = number | Readonly<Record<number, unknown>>;

/** Rewards as a list, or as the map from a response. */
export type Rewards =
  | readonly (RewardSource | readonly [itemId: number, count: number])[]
  | ReadonlyMap<number | string, Received>
  | Readonly<Record<string, Received>>;

export function parseRewards(rewards: Rewards | null = []): RewardEntry[] {
  const isList = Array.isArray(rewards) || rewards instanceof Map;
  const entries: [key: number | string, held: unknown][] = isList
    ? [...rewards.entries()]
    : Object.entries(rewards ?? {});
  return entries.map(([key, value]) => {
    if (typeof value === "number") return { item: Number(key), count: value };
    const pair = value as Record<number, unknown>;
    if (typeof value === "object" && pair[0]) return { item: Number(pair[0]), count: Number(pair[1]) };
    return parseReward(value as RewardSource);
  });
}
