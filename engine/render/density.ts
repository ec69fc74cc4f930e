import type { Node } from "../node";

/**
 * Resolution of the game on this screen. The resolution at which images and letters are painted is based on
 * it. `startRenderer` keeps it up to date.
 */
export const density = {
  /** Device pixels per design unit. */
  pixelsPerUnit: 1,
};

/** Images are painted at these scales only, so that a growing image isn't repainted in every frame. */
const PAINT_SCALES = [1, 1.25, 1.6, 2, 2.5, 3.2, 4, 5, 6.4, 8];

/**
 * Returns the number of pixels per unit at which to paint an image for a node. A node that is scaled down
 * counts as having its normal size, because windows and rewards grow from scale 0 and must be sharp in the
 * end.
 */
export function getPixelsPerUnit(node: Node, stretch = 1): number {
  const { a, b, c, d } = node.getWorldMatrix();
  const size = Math.max(Math.hypot(a, b), Math.hypot(c, d)) * stretch;
  return density.pixelsPerUnit * (PAINT_SCALES.find((step) => step >= size * 0.97) ?? 8);
}
