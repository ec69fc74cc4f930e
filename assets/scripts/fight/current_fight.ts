import { clock } from "#engine/clock";
import { AppConst } from "#scripts/protocol/app_const";

/** The current fight, for code that can't import `FightManager`. */
export const currentFight = {
  type: undefined as number | undefined,
};

const POLL_MS = 1000;
/** Time in which the player can read the result of a fight, in milliseconds. */
const READING_MS = 5000;
/** Maximum time to wait for the end of a fight, in milliseconds. */
const TIMEOUT_MS = 180_000;

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/**
 * Waits until the current fight has ended and the player could read its result. Returns immediately in the
 * main line, which can be left at any time.
 */
export async function waitForFightEnd() {
  const isFighting = () => (currentFight.type ?? AppConst.MainFieldType) !== AppConst.MainFieldType;
  if (!isFighting()) return;
  const deadline = clock.steady() + TIMEOUT_MS;
  while (isFighting() && clock.steady() < deadline) await wait(POLL_MS);
  await wait(READING_MS);
}
