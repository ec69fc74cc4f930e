import type { Node } from "../node";

/** How fine the screen is; the stage keeps it up to date. */
export const density = {
  /** Pixels of the device for one unit of the design. */
  zoom: 1,
};

/** Pictures are painted in these steps, so that one that grows is not painted anew all the time. */
const steps = [1, 1.25, 1.6, 2, 2.5, 3.2, 4, 5, 6.4, 8];

/**
 * Pixels that a unit of a picture needs where a node stands. Never less than its usual size: windows and
 * rewards grow out of nothing, and must be sharp when they are there.
 */
export function finenessAt(node: Node, stretch = 1): number {
  const { a, b, c, d } = node.worldMatrix();
  const size = Math.max(Math.hypot(a, b), Math.hypot(c, d)) * stretch;
  return density.zoom * (steps.find((step) => step >= size * 0.97) ?? 8);
}
