export interface DrawReward {
  index: number;
  itemId: number;
  itemNum: number;
}

type Drawn = Readonly<Record<string, Readonly<Record<number, number>>>>;

/** Returns the items in a response, in the order in which they were drawn. */
export function parseDrawRewards(rewards: unknown): DrawReward[] {
  const drawn = Object.entries((rewards ?? {}) as Drawn);
  return drawn
    .map(([index, item]) => ({ index: Number(index), itemId: Number(item[0]), itemNum: Number(item[1]) }))
    .sort((a, b) => a.index - b.index);
}
