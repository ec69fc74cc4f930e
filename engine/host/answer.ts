import { scheduler } from "../scheduler";

type Callbacks = Record<string, ((value: unknown) => void) | undefined>;

/**
 * Calls the game back, as the phone app does: an operation of the account service behind the global "and". The
 * call that asked has returned by then.
 */
export function answer(callback: string, value?: unknown) {
  const { and } = globalThis as { and?: { SDK?: Callbacks } };
  scheduler.once({}, () => and?.SDK?.[callback]?.(value), 0);
}
