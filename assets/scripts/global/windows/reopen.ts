import { scheduler } from "#engine/scheduler";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/screens/ui_events";

/** Seconds. */
const PAUSE = 1;

/**
 * On a slow line a window is given up. Those that the player has to see are opened again, for as long as their owner is
 * there. `open` gets what the window was to be shown with.
 */
export function reopen<Owner extends object>(
  owner: Owner,
  windows: readonly string[],
  open: (this: Owner, name: string, args: readonly unknown[]) => void,
  pause = PAUSE,
) {
  const onLoadFailed = (name: string, args: readonly unknown[] = []) => {
    if (windows.includes(name)) scheduler.once(owner, () => open.call(owner, name, args), pause);
  };
  Notifier.listen(UIEvents.VIEW_LOAD_FAILED, onLoadFailed, owner);
}
