/** The last place of a row that is for all who come after: nobody counts how many compete. */
export const EVERYBODY = 9999;

/** The places that share a reward: "3", or "4,10" for the fourth to the tenth. */
export function readPlaces(ranking: string) {
  const [first, last = first] = ranking.split(",").map(Number);
  return { first, last };
}

export function isAmong(ranking: string, place: number) {
  const { first, last } = readPlaces(ranking);
  return first <= place && place <= last;
}
