import { Component, component } from "#engine/component";
import { FightManager } from "#scripts/fight/fight_manager";
import { GameDataPopWinds } from "#scripts/game_data/gamedata_pop_winds";

/** The fight rests while windows greet the player: nobody loses to a boss whom he cannot see. */
@component("greeting_rest")
export class GreetingRest extends Component {
  private rests = false;

  override update() {
    const { isGreeting } = GameDataPopWinds;
    if (isGreeting === this.rests) return;
    this.rests = isGreeting;
    if (isGreeting) FightManager.pause();
    else FightManager.resume();
  }
}
