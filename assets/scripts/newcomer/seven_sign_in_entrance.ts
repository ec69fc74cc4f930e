import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SevenSinInData } from "./seven_sin_in_data";

/** Hall icon of a new player's presents. It is visible until all seven have been claimed. */
@component("SevenSignOnEntrance")
export class SevenSignOnEntrance extends BaseComponent {
  @ncg("inner:but.redpoint") redpoint: Node;

  init() {
    this.redpoint.active = SevenSinInData.isHaveCanReceives();
  }

  @ccg("inner:but")
  onClick() {
    SevenSinInData.showWindow();
  }
}
