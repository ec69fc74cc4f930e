import type { Node } from "#engine/node";
import { GlowRotateAnim } from "./glow_rotate_anim";

/** Lets yellow rays turn behind all that a node shows. */
export function shine(place: Node) {
  GlowRotateAnim.createGlow(place, (glow) => {
    glow.loadFalse = false;
    glow.play();
  });
}
