import { identity, type Matrix, multiply } from "../geometry";
import type { Node } from "../node";
import { Camera } from "../widgets/camera";

/** Returns the first camera that shows a node's layer. */
export function findCamera(node: Node): Camera | undefined {
  return Camera.active.find(({ mask }) => (mask & node.layer) !== 0);
}

/** Returns the matrix from the scene to the camera's view, whose origin is the center of the screen. */
export function getViewMatrix(camera: Camera | undefined): Matrix {
  if (!camera) return identity;
  const { x, y } = camera.node.worldPosition;
  const { zoom } = camera;
  return { a: zoom, b: 0, c: 0, d: zoom, tx: -x * zoom, ty: -y * zoom };
}

function invert({ a, b, c, d, tx, ty }: Matrix): Matrix | undefined {
  const det = a * d - b * c;
  if (Math.abs(det) < 1e-12) return undefined;
  return {
    a: d / det,
    b: -b / det,
    c: -c / det,
    d: a / det,
    tx: (c * ty - d * tx) / det,
    ty: (b * tx - a * ty) / det,
  };
}

/** Returns a node's matrix relative to its parent, even if they are shown by different cameras. */
export function getMatrixInParentView(node: Node): Matrix {
  const { parent } = node;
  const ownMatrix = multiply(getViewMatrix(findCamera(node)), node.getWorldMatrix());
  if (!parent) return ownMatrix;
  const outer = invert(multiply(getViewMatrix(findCamera(parent)), parent.getWorldMatrix()));
  return outer ? multiply(outer, ownMatrix) : node.getLocalMatrix();
}
