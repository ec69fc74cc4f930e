import { scheduler } from "#engine/scheduler";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/screens/ui_events";

/** Default number of seconds before a window is opened again. */
const DELAY_SECONDS = 1;

/**
 * Reopens windows that the player has to see, if they fail to load on a slow connection. This stops once
 * `owner` is destroyed. `open` receives the arguments of the failed attempt.
 */
export function retryFailedWindows<Owner extends object>(
  owner: Owner,
  windows: readonly string[],
  open: (this: Owner, name: string, args: readonly unknown[]) => void,
  delaySeconds = DELAY_SECONDS,
) {
  const onLoadFailed = (name: string, args: readonly unknown[] = []) => {
    if (windows.includes(name)) scheduler.once(owner, () => open.call(owner, name, args), delaySeconds);
  };
  Notifier.listen(UIEvents.VIEW_LOAD_FAILED, onLoadFailed, owner);
}
