import { clock } from "#engine/clock";
import { Component, component } from "#engine/component";
import { neighbour } from "#scripts/client_core/modules/business";
import { FightManager } from "#scripts/fight/fight_manager";
import { isGreeting } from "#scripts/global/windows/turns";

/** Milliseconds after the last touch: by then nobody is there who could read. */
const READING = 60_000;

const isRead = () => clock.now() - neighbour("power_saving_control").lastTouchTime < READING;

/**
 * The fight rests while windows greet the player: nobody loses to a boss whom he cannot see. A new day greets him at
 * night as well, and the fight goes on until he is back.
 */
@component("greeting_rest")
export class GreetingRest extends Component {
  /** The one that rests. Another fight may have taken the stage when it goes on. */
  private resting: typeof FightManager._fieldPlayer = undefined;

  override update() {
    if ((isGreeting() && isRead()) === Boolean(this.resting)) return;
    if (this.resting) {
      this.resting.resume();
      this.resting = undefined;
    } else {
      this.resting = FightManager._fieldPlayer;
      this.resting?.pause();
    }
  }
}
