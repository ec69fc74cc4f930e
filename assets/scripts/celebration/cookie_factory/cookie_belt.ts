import { Component, component } from "#engine/component";
import type { Node } from "#engine/node";

/** Duration of a cookie's way from the oven to the chest, in seconds. */
const RIDE_SECONDS = 5;
/** Fraction of the way after which a cookie has reached its full size. */
const FULL_SIZE_AT = 0.08;
/** Fraction of the way at which a cookie jumps into the chest. */
const JUMP_AT = 0.84;
const JUMP_HEIGHT = 56;

/** Moves cookies, its child nodes, from the oven to a chest in an endless loop. */
@component("cookie_belt")
export class CookieBelt extends Component {
  static override readonly values = ["length"];

  length = 0;
  private elapsedRides = 0;

  override update(seconds: number) {
    const { children } = this.node;
    this.elapsedRides += seconds / RIDE_SECONDS;
    for (const [index, cookie] of children.entries())
      this.placeCookie(cookie, (this.elapsedRides + index / children.length) % 1);
  }

  private placeCookie(cookie: Node, rideProgress: number) {
    const jumpProgress = Math.max(0, (rideProgress - JUMP_AT) / (1 - JUMP_AT));
    cookie.scale = Math.min(1, rideProgress / FULL_SIZE_AT) * (1 - 0.4 * jumpProgress);
    cookie.setPosition(
      rideProgress * this.length,
      JUMP_HEIGHT * 4 * jumpProgress * (1 - jumpProgress) - JUMP_HEIGHT * 0.4 * jumpProgress,
    );
    cookie.angle = -360 * jumpProgress;
  }
}
