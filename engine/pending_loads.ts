import { game } from "./game";
import type { Node } from "./node";

/**
 * Tracks visible content that is still loading. Everything that loads such content registers here, so that a
 * screen can wait until it is complete.
 */
class PendingLoads {
  /** Node that will show the content, by requester; undefined while the node isn't known. */
  private readonly pending = new Map<object, Node | undefined>();

  add(loader: object, target?: Node) {
    this.pending.set(loader, target);
  }

  remove(loader: object) {
    this.pending.delete(loader);
  }

  /**
   * Whether all visible content of a node has loaded. Content whose node isn't known yet only delays whole
   * screens.
   */
  isComplete(node: Node, isPart = false) {
    for (const [loader, target] of this.pending) {
      if (target?.isValid === false) this.pending.delete(loader);
      else if (!target) {
        if (!isPart) return false;
      } else if ((target === node || node.isAncestorOf(target)) && isInSight(target)) return false;
    }
    return true;
  }
}

export const pendingLoads = new PendingLoads();

/** Whether a node is visible: not hidden, not clipped by a mask and not off-screen. */
function isInSight(node: Node) {
  if (!node.activeInHierarchy) return false;
  const { x, y, width, height } = node.worldBox;
  const meets = (left: number, low: number, right: number, top: number) =>
    x <= right && x + width >= left && y <= top && y + height >= low;
  for (let up: Node | undefined = node; up; up = up.parent) {
    if (up.opacity === 0) return false;
    if (!up.clip) continue;
    const mask = up.worldBox;
    if (!meets(mask.x, mask.y, mask.x + mask.width, mask.y + mask.height)) return false;
  }
  const { width: right, height: top } = game.visibleSize;
  return meets(-right / 2, -top / 2, right / 2, top / 2);
}
