import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/facts/game_event";

/** The currencies and the tabs of the hall make room for the screen around a fight, and come back after it. */
export function showHall(shown: boolean) {
  Notifier.trigger(GameEventType.CHNAGE_TOP_STATE, shown);
  Notifier.trigger(GameEventType.CHNAGE_BOTTOM_STATE, shown);
}
