import { component } from "#engine/component";
import { tween, tweens } from "#engine/tween";
import { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataConst } from "#scripts/game_data/gamedata_const";

/** Duration of each half of the pulse, in seconds. */
const PULSE_SECONDS = 0.12;

/**
 * The stars of a gloop. Once the row is full, further stars replace the first ones in the next color, so that
 * three slots can show nine stars.
 */
@component("personal_role_star")
export class PersonalRoleStar extends BaseComponent {
  /**
   * Shows a number of stars. With `isAnimated`, the row then pulses: from the scale `from` to the scale `to`,
   * and back to 1.
   */
  setStar(star: number, isAnimated = false, from = 1, to = 1) {
    const starNodes = this.node.children;
    for (const [slot, node] of starNodes.entries()) {
      const color = Math.max(0, Math.ceil((star - slot) / starNodes.length));
      const sprite = node.getComponent(Sprite);
      if (sprite) sprite.frame = GameDataConst.RoleStarPath + color;
    }
    tweens.stopTarget(this.node);
    this.node.scale = 1;
    if (!isAnimated || star === 0) return;
    this.node.scale = from;
    tween(this.node).to(PULSE_SECONDS, { scale: to }).to(PULSE_SECONDS, { scale: 1 }).start();
  }
}
