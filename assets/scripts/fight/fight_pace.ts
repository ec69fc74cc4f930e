import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { FightClientEvent } from "./fight_events";

/** Speed of the fight that is shown, for all timers and animations that follow it. */
export const fightPace = { scale: 1, isPaused: false };

Notifier.listen(GameEventType.TimeScaleChange, (scale: number) => {
  fightPace.scale = scale;
});
Notifier.listen(FightClientEvent.PauseStateChange, (paused) => {
  fightPace.isPaused = paused;
});
