/** Last rank of a row that applies to all further ranks, because the number of players isn't known. */
export const LAST_RANK = 9999;

/** Parses the ranks that share a reward: "3", or "4,10" for 4 to 10. */
export function parseRankRange(ranking: string) {
  const [first, last = first] = ranking.split(",").map(Number);
  return { first, last };
}

export function isInRankRange(ranking: string, rank: number) {
  const { first, last } = parseRankRange(ranking);
  return first <= rank && rank <= last;
}
