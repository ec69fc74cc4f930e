import { Component, component } from "#engine/component";
import { FightManager } from "#scripts/fight/fight_manager";
import { isGreeting } from "#scripts/global/windows/turns";

/** The fight rests while windows greet the player: nobody loses to a boss whom he cannot see. */
@component("greeting_rest")
export class GreetingRest extends Component {
  private rests = false;

  override update() {
    const rests = isGreeting();
    if (rests === this.rests) return;
    this.rests = rests;
    if (rests) FightManager.pause();
    else FightManager.resume();
  }
}
