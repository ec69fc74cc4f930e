import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";

/** A node, or a screen or cell that has one. */
type NodeOrOwner = Node | { node: Node };

export const findNodeAt = (parent: NodeOrOwner, path: string) =>
  ("node" in parent ? parent.node : parent).find(path) as Node;

export const getTextAt = (parent: NodeOrOwner, path: string) =>
  findNodeAt(parent, path)?.getComponent<Label>("Label")?.text;

export const isLit = (badge: string) => Boolean(RedDotSystem.getInstance().getRedDot(badge));
