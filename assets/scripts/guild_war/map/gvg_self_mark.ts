import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { gvg_player_data } from "../gvg_player_data";
import { showHead } from "../war_looks";

/** Above roofs and banners. */
const ABOVE = 108;
/** Bows a second, and how deep they are. */
const BOWS = 0.9;
const DEPTH = 12;

/** The player's face above the place where his team is. */
@component("gvg_self_mark")
export class GvgSelfMark extends BaseComponent {
  @ncg("pin") pin: Node;
  @ncg("pin.head") head: Node;
  place: Point = { x: 0, y: 0 };
  private time = 0;

  override start() {
    showHead(this.head, gvg_player_data.getSelfPlayer().getHeadUrl(), 0.72);
  }

  override update(seconds: number) {
    this.time += seconds;
    this.pin.y = DEPTH * Math.abs(Math.sin(this.time * BOWS * Math.PI));
  }

  follow(place: Point | undefined) {
    this.node.active = place !== undefined;
    if (!place) return;
    this.place = { x: place.x, y: place.y };
    this.node.setPosition(place.x, place.y + ABOVE);
  }
}
