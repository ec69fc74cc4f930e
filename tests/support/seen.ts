import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";

/** A node, or a screen or cell that has one. */
type Place = Node | { node: Node };

export const at = (place: Place, path: string) => ("node" in place ? place.node : place).find(path) as Node;

export const textAt = (place: Place, path: string) => at(place, path)?.getComponent<Label>("Label")?.text;

export const isLit = (badge: string) => Boolean(RedDotSystem.getInstance().getRedDot(badge));
