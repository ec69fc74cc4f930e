import type { BreatheAnim } from "#scripts/global/widgets/breathe_anim";

/** Shows a pulsing badge, or hides it. */
export function showPulsingBadge(badge: BreatheAnim, on: boolean) {
  badge.node.active = on;
  if (on) badge.play();
  else badge.stop();
}
