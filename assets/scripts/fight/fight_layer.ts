import { game } from "#engine/game";
import { Node } from "#engine/node";
import { GlobalData } from "./global_data";

/** Bit of the things that the fight's camera shows. */
export const FIGHT_LAYER = 1 << 24;

/** Gives a node with all below it to the fight's camera. */
export function toFightLayer(node: Node): Node {
  node.layer = FIGHT_LAYER;
  for (const child of node.children) toFightLayer(child);
  return node;
}

/** How far the picture has gone along with the fight. */
export const cameraX = () => GlobalData.FightCamera?.node.x ?? 0;

/** Where the picture ends. */
export const rightEdge = () => cameraX() + game.view.width / 2;

export function fightNode(name: string): Node {
  return toFightLayer(new Node(name));
}
