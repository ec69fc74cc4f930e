import type { Node } from "#engine/node";
import { GF } from "#scripts/global/facts/global_functions";
import { RedDotComp } from "./red_dot_comp";

/** Shows a node only while something waits behind a key. Without a key it stays hidden. */
export function showBadge(node: Node, key?: string) {
  GF.addScriptComponent(node, RedDotComp).follow(key);
}

/** The same for several nodes, each under its key. */
export function showBadges(nodes: Record<string, Node>) {
  for (const [key, node] of Object.entries(nodes)) showBadge(node, key);
}
