import { game } from "#engine/game";
import { Node } from "#engine/node";
import { GlobalData } from "./global_data";

/** Layer bit of everything that the fight's camera shows. */
export const FIGHT_LAYER = 1 << 24;

/** Assigns a node and everything in it to the fight's camera. */
export function assignToFightLayer(node: Node): Node {
  node.layer = FIGHT_LAYER;
  for (const child of node.children) assignToFightLayer(child);
  return node;
}

export const getCameraX = () => GlobalData.FightCamera?.node.x ?? 0;

/** Returns the right edge of the visible area. */
export const getRightEdge = () => getCameraX() + game.visibleSize.width / 2;

export function createFightNode(name: string): Node {
  return assignToFightLayer(new Node(name));
}
