import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { FightClientEvent } from "./fight_events";

/** Speed of the fight, for all timers that follow it. Code that loads later can still read it here. */
export const fightPace = { scale: 1, paused: false };

Notifier.listen(GameEventType.TimeScaleChange, (scale: number) => {
  fightPace.scale = scale;
});
Notifier.listen(FightClientEvent.PauseStateChange, (paused) => {
  fightPace.paused = paused;
});
