/** Vertical distance of each pet from its gloop in pixels, by slot from 0. */
export const PARTNER_HEIGHTS = [90, 0, 90, -12, -12];

/** Positions of spectators: x in field units, y in pixels. */
const SPECTATOR_POSITIONS: readonly (readonly [x: number, y: number])[] = [
  [1, 230],
  [1.2, 380],
  [2, -220],
  [3, 280],
  [3.3, -100],
  [5, -250],
  [4, 410],
  [7.5, -240],
  [7.7, 420],
  [9, -180],
  [9, 360],
  [9.3, 180],
  [9.2, -235],
];

export function getActorPos(index: number) {
  return SPECTATOR_POSITIONS[index] ?? [1.2, 400];
}

/** Parses a height from a table: "a,b" returns a random integer from a to b, "a" the number itself. */
export function rollPoseHeight(text: string) {
  const [low, high = low] = text.split(",").map(Number);
  return low + Math.floor(Math.random() * (high - low + 1)) || 0;
}
