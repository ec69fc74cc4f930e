import type { Node } from "#engine/node";
import { GlowRotateAnim } from "#scripts/global/widgets/glow_rotate_anim";

/** Lets rays turn behind a reward that can be had. */
export function shine(place: Node) {
  GlowRotateAnim.createGlow(place, (glow) => {
    glow.loadFalse = false;
    glow.play();
  });
}
