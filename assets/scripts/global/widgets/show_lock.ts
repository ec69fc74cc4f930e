import type { Node } from "#engine/node";

/** The padlock of an entrance. Nobody is called to a closed door: its badge can't be seen meanwhile. */
export function showLock(entrance: Node, isLocked: boolean) {
  const lock = entrance.getChildByName("lock");
  if (lock) lock.active = isLocked;
  const badge = entrance.getChildByName("redpoint");
  if (badge) badge.opacity = isLocked ? 0 : 255;
}
