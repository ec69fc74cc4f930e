import { component } from "#engine/component";
import { tween, tweens } from "#engine/tween";
import { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataConst } from "#scripts/game_data/gamedata_const";

/** Seconds of the pulse that greets a new star. */
const PULSE = 0.12;

/**
 * The stars of a gloop. A row is soon full: further stars come in the next colour, from the left, so that three
 * places tell of nine stars.
 */
@component("personal_role_star")
export class PersonalRoleStar extends BaseComponent {
  /** With a pulse between two scales for a star that is new. */
  setStar(star: number, animated = false, from = 1, to = 1) {
    const places = this.node.children;
    for (const [place, node] of places.entries()) {
      const color = Math.max(0, Math.ceil((star - place) / places.length));
      const sprite = node.getComponent(Sprite);
      if (sprite) sprite.frame = GameDataConst.RoleStarPath + color;
    }
    tweens.stopTarget(this.node);
    this.node.scale = 1;
    if (!animated || star === 0) return;
    this.node.scale = from;
    tween(this.node).to(PULSE, { scale: to }).to(PULSE, { scale: 1 }).start();
  }
}
