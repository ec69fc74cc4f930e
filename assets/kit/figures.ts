import type { NodeData } from "#engine/prefab";
import { type NodeOptions, node, part, skeleton } from "./build";

/** Height at which wings are attached to a gloop's back. */
const WINGS_HEIGHT = 70;

/** A gloop with wings and a mount, from back to front. Its feet are at the node's position. */
export function dressedGloop(name: string, options: NodeOptions = {}): NodeData {
  const figure = (layer: string) => skeleton(layer, "", { y: layer === "wing" ? WINGS_HEIGHT : 0 });
  const { components = [], ...nodeOptions } = options;
  return node(
    name,
    { width: 140, height: 130, anchorY: 0, ...nodeOptions, components: [part("Button"), ...components] },
    ["wing", "mount_back", "ske", "mount_front"].map(figure),
  );
}
