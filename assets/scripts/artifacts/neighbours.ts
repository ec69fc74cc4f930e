import type { Node } from "#engine/node";
import { neighbour } from "#scripts/client_core/business";

/** Runs while another world visits this one; missing with its feature. */
interface Crossover {
  /** Hides one of the pictures on a screen that players look for during the event. */
  addLinkageIcon(icon: { index: number; view: Node; pos: object; scale: object }): void;
}

export const crossover = () => neighbour<Crossover>("Linkage86Manager");
