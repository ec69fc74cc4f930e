import { loaded } from "../tables";

/** The robots' table: what people of each strength are made of. Gear, pets and skills are "id:level", gloops "id:level:stars:artifact". */
const robots = loaded.RobotInfoConfigData ?? [];
/** Robot n + 1 is so much stronger than robot n. */
const STEP = 1.6;

export type Robot = (typeof robots)[number];

/** The fighting power at a step of the table, or between two of them, or where it would go on. */
export const powerAt = (step: number) => robots[0].Fp * STEP ** (step - 1);

export const stepOf = (power: number) => 1 + Math.log(Math.max(1, power) / robots[0].Fp) / Math.log(STEP);

/** The one who is nearest to a step, and how far away he is. */
export function robotAt(step: number) {
  const place = Math.max(1, Math.min(robots.length, Math.round(step)));
  return { robot: robots[place - 1], distance: Math.abs(step - place) };
}
