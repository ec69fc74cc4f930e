import { loadedTables } from "../tables";

/**
 * The robots' table: what people of each strength own. Gear, pets and skills are "id:level", gloops
 * "id:level:stars:artifact". Weakest first.
 */
const robots = loadedTables.RobotInfoConfigData ?? [];
/** Factor by which each robot is stronger than the one before. */
const STEP_FACTOR = 1.6;

export type Robot = (typeof robots)[number];

/** Returns the fighting power at a step of the table, also between two steps and beyond both ends. */
export const getPowerAtStep = (step: number) => robots[0].Fp * STEP_FACTOR ** (step - 1);

export const getStep = (power: number) =>
  1 + Math.log(Math.max(1, power) / robots[0].Fp) / Math.log(STEP_FACTOR);

/** Returns the robot that is nearest to a step, and how far away it is. */
export function findNearestRobot(step: number) {
  const row = Math.max(1, Math.min(robots.length, Math.round(step)));
  return { robot: robots[row - 1], distance: Math.abs(step - row) };
}
