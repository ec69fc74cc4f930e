import type { BreatheAnim } from "#scripts/global/widgets/breathe_anim";

/** Shows a pulsing badge, or hides it. */
export function showPulsingBadge(badge: BreatheAnim, isShown: boolean) {
  badge.node.active = isShown;
  if (isShown) badge.play();
  else badge.stop();
}
