import { clock } from "#engine/clock";
import { AppConst } from "#scripts/protocol/app_const";

/** What is fought right now, for those who must not know the manager. */
export const currentFight = {
  type: undefined as number | undefined,
};

/** Milliseconds between two looks, to read what a fight has brought, and until one counts as left alone. */
const LOOK = 1000;
const READ = 5000;
const LONGEST = 180_000;

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** The road can be left at any time; every other fight is seen to its end first. */
export async function whenFought() {
  const isFighting = () => (currentFight.type ?? AppConst.MainFieldType) !== AppConst.MainFieldType;
  if (!isFighting()) return;
  const end = clock.steady() + LONGEST;
  while (isFighting() && clock.steady() < end) await pause(LOOK);
  await pause(READ);
}
