import type { Node } from "#engine/node";
import { neighbour } from "#scripts/client_core/business";

/* What the relics ask of features that load beside them, or not at all. */

interface Guide {
  registerTargetHandler(type: string, getter: () => Node | undefined, owner: object): void;
}

interface Crossover {
  /** Hides one of the pictures on a screen that players look for during the event. */
  addLinkageIcon(icon: { index: number; view: Node; pos: { x: number; y: number }; rotate: number }): void;
}

export const guide = () => neighbour<Guide>("GuideManager");
export const crossover = () => neighbour<Crossover>("Linkage86Manager");
