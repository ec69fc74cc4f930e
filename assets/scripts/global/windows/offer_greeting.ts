import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/facts/game_event";

/** Joins those who greet the player at a login. When its turn has come, what was due may be taken or sold already. */
export function offerGreeting(type: string, isDue: () => boolean, greet: () => void) {
  const popCallback = () => {
    const isStillDue = isDue();
    if (isStillDue) greet();
    return isStillDue;
  };
  Notifier.trigger(GameEventType.POP_WINDOW_COLLECT, { type, show: isDue(), popCallback });
}
