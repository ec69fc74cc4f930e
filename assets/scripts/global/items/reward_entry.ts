/** So much of an item. */
export interface RewardEntry {
  /** Its id; a text where a table told of it. */
  item: number | string;
  count?: number;
  level?: number;
}

/** How tables and answers name a reward: "11011001:500", also with a comma or semicolon, or a record. */
export type RewardSource =
  string | { item?: number | string; itemId?: number | string; count?: number; level?: number };

export function readReward(source: RewardSource): RewardEntry {
  if (typeof source === "string") {
    const separator = [":", ","].find((sign) => source.includes(sign)) ?? ";";
    const [item, count] = source.split(separator);
    return { item, count: Number(count) || 0 };
  }
  const { item, itemId, count, level } = source;
  return { item: item ?? itemId ?? 0, count, level };
}

/** What an answer holds for one item: its count, or the pair of both, also as a record. */
type Received = number | Readonly<Record<number, unknown>>;

/** Rewards as they come: a list, or the map of an answer. */
export type Rewards =
  | readonly (RewardSource | readonly [itemId: number, count: number])[]
  | ReadonlyMap<number | string, Received>
  | Readonly<Record<string, Received>>;

export function readRewards(rewards: Rewards | null = []): RewardEntry[] {
  const isList = Array.isArray(rewards) || rewards instanceof Map;
  const entries: [key: number | string, held: unknown][] = isList
    ? [...rewards.entries()]
    : Object.entries(rewards ?? {});
  return entries.map(([key, held]) => {
    if (typeof held === "number") return { item: Number(key), count: held };
    const pair = held as Record<number, unknown>;
    if (typeof held === "object" && pair[0]) return { item: Number(pair[0]), count: Number(pair[1]) };
    return readReward(held as RewardSource);
  });
}
