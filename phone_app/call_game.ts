import { scheduler } from "#engine/scheduler";

type Callbacks = Record<string, ((value: unknown) => void) | undefined>;

/**
 * Calls a function of the global `and.SDK`, as the phone app does to return results. Waits for the next
 * frame, so that the call to which this responds has returned.
 */
export function callGame(callback: string, value?: unknown) {
  const { and } = globalThis as { and?: { SDK?: Callbacks } };
  scheduler.once({}, () => and?.SDK?.[callback]?.(value), 0);
}
