import { scheduler } from "../scheduler";

type Callbacks = Record<string, ((value: unknown) => void) | undefined>;

/** Seconds that an app takes at least. */
const MOMENT = 0.1;

/** Calls the game back, as the phone app does: an operation of the account service behind the global "and". */
export function answer(callback: string, value?: unknown) {
  const { and } = globalThis as { and?: { SDK?: Callbacks } };
  scheduler.once({}, () => and?.SDK?.[callback]?.(value), MOMENT);
}
