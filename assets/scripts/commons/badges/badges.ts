import type { Node } from "#engine/node";
import { GF } from "#scripts/global/definitions/global_functions";
import { RedDotComp } from "./red_dot_comp";

/** Shows the node while the badge `key` is lit. Without a key it stays hidden. */
export function showBadge(node: Node, key?: string) {
  GF.addScriptComponent(node, RedDotComp).follow(key);
}

/** Calls `showBadge` for several nodes, by badge key. */
export function showBadges(nodes: Record<string, Node>) {
  for (const [key, node] of Object.entries(nodes)) showBadge(node, key);
}
