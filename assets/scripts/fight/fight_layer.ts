import { Node } from "#engine/node";

/** Bit of the things that the fight's camera shows. */
export const FIGHT_LAYER = 1 << 24;

/** Gives a node with all below it to the fight's camera. */
export function toFightLayer(node: Node): Node {
  node.layer = FIGHT_LAYER;
  for (const child of node.children) toFightLayer(child);
  return node;
}

export function fightNode(name: string): Node {
  return toFightLayer(new Node(name));
}
