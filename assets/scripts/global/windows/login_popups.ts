import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";

/**
 * Registers a pop-up for the login. `isDue` is checked again when its turn comes, because the reward or offer
 * may no longer be available.
 */
export function registerLoginPopup(type: string, isDue: () => boolean, open: () => void) {
  const popCallback = () => {
    const isStillDue = isDue();
    if (isStillDue) open();
    return isStillDue;
  };
  Notifier.trigger(GameEventType.POP_WINDOW_COLLECT, { type, show: isDue(), popCallback });
}
