import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { type Tween, tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import type { Sector } from "./gamedata_farm";

const DISC_PATH = "content.page_content";
const TURN_SECONDS = 2;
/** Degrees by which the pointer is knocked aside during a spin. */
const POINTER_DEGREES = 20;

/** The wheel of fortune. It stops with the middle of a sector below the pointer. */
@component("farm_wheel_disc")
export class FarmWheelDisc extends BaseComponent {
  static override readonly values = ["spr0", "spr1", "spr2", "spr3"];

  // Backgrounds of the sectors, from plain to the best
  spr0 = "";
  spr1 = "";
  spr2 = "";
  spr3 = "";
  @ncg(DISC_PATH) disc: Node;
  @ncg({ list: `${DISC_PATH}.di[0-7]`, type: "Sprite" }) sectors: Sprite[];
  @ncg({ list: `${DISC_PATH}.point[0-7]`, type: "Label" }) scores: Label[];
  @ncg({ list: `${DISC_PATH}.select[0-7]` }) highlights: Node[];
  @ncg("bg-009") pointer: Node;
  @ncg({ list: "bg[1-4]" }) lights: Node[];

  build(wheel: readonly Sector[]) {
    this.initParse();
    if (wheel.length > this.sectors.length) Log.e(this._TAG, "FarmTurntableConfigData 配置错误");
    const images = [this.spr0, this.spr1, this.spr2, this.spr3];
    for (const { idx, color, point } of wheel.slice(0, this.sectors.length)) {
      GF.setTexture(this.sectors[idx], images[color]);
      this.scores[idx].text = point;
    }
    this.highlightSector(undefined);
    this.startBlinking();
  }

  /** Turns the wheel by `angle` degrees while the pointer rattles, then calls `done`. */
  spin(angle: number, done: () => void) {
    const { pointer } = this;
    const pointerSwing = tween(pointer)
      .by(0.1, { angle: -POINTER_DEGREES }, { easing: "sineIn" })
      .by(0.1, { angle: POINTER_DEGREES }, { easing: "sineIn" });
    tween(pointer).forever(pointerSwing).start();
    tween(this.disc)
      .by(TURN_SECONDS, { angle }, { easing: "sineOut" })
      .call(() => {
        tweens.stopTarget(pointer);
        pointer.angle = 0;
        done();
      })
      .start();
  }

  /** Puts a sector below the pointer without an animation. */
  jumpTo({ startAngle }: Sector) {
    this.disc.angle = -startAngle;
  }

  highlightSector(sector: Sector | undefined) {
    for (const [index, light] of this.highlights.entries()) light.active = index === sector?.idx;
  }

  private startBlinking() {
    for (const [index, light] of this.lights.entries()) {
      const isFirstPair = index < 2;
      tweens.stopTarget(light);
      const blink: Tween<Node> = isFirstPair
        ? tween(light).delay(1).hide().delay(1).show()
        : tween(light).hide().delay(1).show().delay(1);
      tween(light).forever(blink).start();
    }
  }
}
