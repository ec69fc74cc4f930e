import type { Node } from "#engine/node";

/**
 * Shows or hides the padlock on a feature's button. While it is locked, its badge is invisible, because the
 * player can't open the feature yet.
 */
export function showLock(button: Node, isLocked: boolean) {
  const lock = button.getChildByName("lock");
  if (lock) lock.active = isLocked;
  const badge = button.getChildByName("redpoint");
  if (badge) badge.opacity = isLocked ? 0 : 255;
}
