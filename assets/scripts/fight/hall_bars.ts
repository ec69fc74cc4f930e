import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";

/** Shows or hides the currencies and tabs of the hall, which make room for the screen around a fight. */
export function showHallBars(isShown: boolean) {
  Notifier.trigger(GameEventType.CHNAGE_TOP_STATE, isShown);
  Notifier.trigger(GameEventType.CHNAGE_BOTTOM_STATE, isShown);
}
