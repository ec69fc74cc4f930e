import { FightClientEvent } from "./fight_events";
import { fightPlayers } from "./fight_manager";
import type { FightMessage } from "./fight_messages";
import { FightPlayerClass } from "./fight_player_interface";

/** Passes messages to the view without a real fight, for testers. */
export class FightRecordPlayerClass extends FightPlayerClass {
  push(message: FightMessage, milliseconds = 0) {
    const notify = () => this.notifier.trigger(FightClientEvent.FightMessage, message);
    if (milliseconds > 0) this.timer.setTimeout(notify, milliseconds);
    else notify();
  }

  clearUnits() {
    this.clear();
    this.push({ m: "Clear", a: {} });
  }

  clear() {
    this.timer.clear();
  }
}

export const FightRecordPlayer = { instance: new FightRecordPlayerClass() };
fightPlayers.record = FightRecordPlayer.instance;
