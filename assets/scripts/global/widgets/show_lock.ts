import type { Node } from "#engine/node";

/** Shows or hides the padlock on a feature's button. While it is locked, its badge is invisible. */
export function showLock(entrance: Node, isLocked: boolean) {
  const lock = entrance.getChildByName("lock");
  if (lock) lock.active = isLocked;
  const badge = entrance.getChildByName("redpoint");
  if (badge) badge.opacity = isLocked ? 0 : 255;
}
