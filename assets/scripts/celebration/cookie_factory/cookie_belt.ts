import { Component, component } from "#engine/component";
import type { Node } from "#engine/node";

/** Duration of a cookie's way from the oven to the chest, in seconds. */
const RIDE_SECONDS = 5;
/** Fraction of the way after which a cookie has reached its full size. */
const FULL_SIZE_AT = 0.08;
/** Fraction of the way after which a cookie jumps. */
const JUMP_AT = 0.84;
const LEAP_HEIGHT = 56;

/** Moves cookies, its child nodes, from the oven to a chest in an endless loop. */
@component("cookie_belt")
export class CookieBelt extends Component {
  static override readonly values = ["length"];

  length = 0;
  private time = 0;

  override update(seconds: number) {
    const { children } = this.node;
    this.time += seconds / RIDE_SECONDS;
    for (const [index, cookie] of children.entries())
      this.carry(cookie, (this.time + index / children.length) % 1);
  }

  private carry(cookie: Node, distance: number) {
    const leap = Math.max(0, (distance - JUMP_AT) / (1 - JUMP_AT));
    cookie.scale = Math.min(1, distance / FULL_SIZE_AT) * (1 - 0.4 * leap);
    cookie.setPosition(
      distance * this.length,
      LEAP_HEIGHT * 4 * leap * (1 - leap) - LEAP_HEIGHT * 0.4 * leap,
    );
    cookie.angle = -360 * leap;
  }
}
