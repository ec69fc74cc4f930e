import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";

interface WindowCallbacks {
  onViewOpened?(): void;
  onViewClosed?(): void;
}

/**
 * Calls back once when the window next opens, and once when it next closes. Call this before opening the
 * window, which may open immediately if it has been open before.
 */
export function watchWindow(name: string, { onViewOpened, onViewClosed }: WindowCallbacks) {
  if (onViewOpened) listenOnce("WINDOW_OPEN", name, onViewOpened);
  if (onViewClosed) listenOnce("WINDOW_CLOSE", name, onViewClosed);
}

function listenOnce(event: "WINDOW_OPEN" | "WINDOW_CLOSE", name: string, callback: () => void) {
  const owner = {};
  Notifier.listen(
    GameEventType[event],
    ({ window }) => {
      if (window.className !== name) return;
      Notifier.ignoreScope(owner);
      callback();
    },
    owner,
  );
}
