import { scheduler } from "../scheduler";

type Callbacks = Record<string, ((value: unknown) => void) | undefined>;

/**
 * Calls back into the game, as the phone app does, through a function of the global `and.SDK`. By then, the
 * call that this responds to has returned.
 */
export function callGame(callback: string, value?: unknown) {
  const { and } = globalThis as { and?: { SDK?: Callbacks } };
  scheduler.once({}, () => and?.SDK?.[callback]?.(value), 0);
}
