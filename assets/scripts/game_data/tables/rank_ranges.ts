/** Last rank of a row that applies to all further ranks, because the number of players isn't known. */
export const ALL_FURTHER_RANKS = 9999;

/** Parses the ranks that share a reward: "3", or "4,10" for 4 to 10. */
export function readRankRange(ranking: string) {
  const [first, last = first] = ranking.split(",").map(Number);
  return { first, last };
}

export function isInRankRange(ranking: string, rank: number) {
  const { first, last } = readRankRange(ranking);
  return first <= rank && rank <= last;
}
