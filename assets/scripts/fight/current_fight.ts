import { clock } from "#engine/clock";
import { AppConst } from "#scripts/protocol/app_const";

/** The current fight, for code that must not depend on the manager. */
export const currentFight = {
  type: undefined as number | undefined,
};

/** Milliseconds between two checks. */
const LOOK = 1000;
/** Milliseconds for reading the result of a fight. */
const READ = 5000;
/** After this many milliseconds, a fight counts as abandoned. */
const LONGEST = 180_000;

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Waits for the end of the current fight, except in the main line, which can be left at any time. */
export async function whenFought() {
  const isFighting = () => (currentFight.type ?? AppConst.MainFieldType) !== AppConst.MainFieldType;
  if (!isFighting()) return;
  const end = clock.steady() + LONGEST;
  while (isFighting() && clock.steady() < end) await pause(LOOK);
  await pause(READ);
}
