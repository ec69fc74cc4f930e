import type { Node } from "#engine/node";
import { GlowRotateAnim } from "./glow_rotate_anim";

/** Shows rotating yellow rays behind a node. */
export function addRays(parent: Node) {
  GlowRotateAnim.createGlow(parent, (glow) => {
    glow.loadFalse = false;
    glow.play();
  });
}
