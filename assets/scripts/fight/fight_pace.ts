import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/facts/game_event";
import { FightClientEvent } from "./fight_events";

/** How fast the fight runs, for all that counts along with it; kept here, so that nobody comes too late to hear of it. */
export const fightPace = { scale: 1, paused: false };

Notifier.listen(GameEventType.TimeScaleChange, (scale: number) => {
  fightPace.scale = scale;
});
Notifier.listen(FightClientEvent.PauseStateChange, (paused) => {
  fightPace.paused = paused;
});
