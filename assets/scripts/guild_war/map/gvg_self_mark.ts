import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { gvg_player_data } from "../gvg_player_data";
import { showHead } from "../war_looks";

/** Height above a city's roof and banner, or just above a team, to not point at another behind it. */
const HEIGHTS = { city: 108, team: 74 };
/** How fast the mark adapts its height; larger is faster. */
const GLIDE = 5;
/** Bounces per second. */
const BOWS = 0.9;
/** Height of a bounce. */
const DEPTH = 12;

/** The player's avatar above their team, or above the city where the team is. */
@component("gvg_self_mark")
export class GvgSelfMark extends BaseComponent {
  @ncg("pin") pin: Node;
  @ncg("pin.head") head: Node;
  private time = 0;
  private height = HEIGHTS.city;
  private below: keyof typeof HEIGHTS = "city";

  override start() {
    showHead(this.head, gvg_player_data.getSelfPlayer().getHeadUrl(), 0.72);
  }

  override update(seconds: number) {
    this.time += seconds;
    this.height += (HEIGHTS[this.below] - this.height) * Math.min(1, GLIDE * seconds);
    this.pin.y = this.height + DEPTH * Math.abs(Math.sin(this.time * BOWS * Math.PI));
  }

  follow(place: Point | undefined, below: keyof typeof HEIGHTS) {
    this.below = below;
    this.node.active = place !== undefined;
    if (place) this.node.setPosition(place.x, place.y);
  }
}
