import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { gvg_player_data } from "../gvg_player_data";
import { showAvatar } from "../war_appearance";

/**
 * Height of the mark above a city or a team. Above a city, it leaves the roof and the banner visible. Above a
 * team, it is lower, so that it shows which team is meant.
 */
const HEIGHTS_ABOVE = { city: 108, team: 74 };
/** How fast the mark adapts its height; larger is faster. */
const HEIGHT_SPEED = 5;
const BOUNCES_PER_SECOND = 0.9;
const BOUNCE_HEIGHT = 12;

/** The player's avatar above their team, or above the city where the team is. */
@component("gvg_self_mark")
export class GvgSelfMark extends BaseComponent {
  @ncg("pin") pin: Node;
  @ncg("pin.head") head: Node;
  private time = 0;
  private height = HEIGHTS_ABOVE.city;
  private target: keyof typeof HEIGHTS_ABOVE = "city";

  override start() {
    showAvatar(this.head, gvg_player_data.getSelfPlayer().getHeadUrl(), 0.72);
  }

  override update(seconds: number) {
    this.time += seconds;
    this.height += (HEIGHTS_ABOVE[this.target] - this.height) * Math.min(1, HEIGHT_SPEED * seconds);
    this.pin.y = this.height + BOUNCE_HEIGHT * Math.abs(Math.sin(this.time * BOUNCES_PER_SECOND * Math.PI));
  }

  follow(position: Point | undefined, target: keyof typeof HEIGHTS_ABOVE) {
    this.target = target;
    this.node.active = position !== undefined;
    if (position) this.node.setPosition(position.x, position.y);
  }
}
