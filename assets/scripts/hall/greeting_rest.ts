import { Component, component } from "#engine/component";
import { FightManager } from "#scripts/fight/fight_manager";
import { isGreeting } from "#scripts/global/windows/turns";

/** The fight rests while windows greet the player: nobody loses to a boss whom he cannot see. */
@component("greeting_rest")
export class GreetingRest extends Component {
  /** The one that rests. Another fight may have taken the stage when it goes on. */
  private resting: typeof FightManager._fieldPlayer = undefined;

  override update() {
    if (isGreeting() === Boolean(this.resting)) return;
    if (this.resting) {
      this.resting.resume();
      this.resting = undefined;
    } else {
      this.resting = FightManager._fieldPlayer;
      this.resting?.pause();
    }
  }
}
