import { game } from "./game";
import type { Node } from "./node";

/**
 * What is on its way to the screen. Whoever sends for something that will be seen tells of it, so that a screen
 * can wait until it is whole.
 */
class Arrivals {
  /** By who waits: the node that will show it, or nothing where nobody knows yet. */
  private readonly expected = new Map<object, Node | undefined>();

  expect(by: object, place?: Node) {
    this.expected.set(by, place);
  }

  end(by: object) {
    this.expected.delete(by);
  }

  /** Whether all is there that can be seen of a node. What has no place yet belongs to a screen, not to a part. */
  isWhole(node: Node, isPart = false) {
    for (const [by, place] of this.expected) {
      if (place?.isValid === false) this.expected.delete(by);
      else if (!place) {
        if (!isPart) return false;
      } else if ((place === node || node.isAncestorOf(place)) && isInSight(place)) return false;
    }
    return true;
  }
}

export const arrivals = new Arrivals();

/** Neither hidden, nor cut off by a mask, nor beside the screen. */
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
  const { width: right, height: top } = game.view;
  return meets(-right / 2, -top / 2, right / 2, top / 2);
}
