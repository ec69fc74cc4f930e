import { game } from "../game";
import type { Rect } from "../geometry";
import type { Node } from "../node";

/**
 * Calls `callback` when the visible area changes. The node must already be in a scene, or kept across scenes.
 * Returns a function that stops the calls.
 */
export function watchView(node: Node, callback: () => void): () => void {
  let root = node;
  while (root.parent) root = root.parent;
  root.on("view-changed", callback);
  return () => root.off("view-changed", callback);
}

/** Returns the visible area. The origin of a scene is its center. */
export function getViewRect(): Rect {
  const { width, height } = game.visibleSize;
  return { x: -width / 2, y: -height / 2, width, height };
}
