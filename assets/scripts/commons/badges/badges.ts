import type { Node } from "#engine/node";
import { GF } from "#scripts/global/facts/global_functions";
import { RedDotComp } from "./red_dot_comp";

/** Shows badges on nodes, by their keys. */
export function showBadges(nodes: Record<string, Node>) {
  for (const [key, node] of Object.entries(nodes)) GF.addScriptComponent(node, RedDotComp).follow(key);
}
