import type { Node } from "#engine/node";
import { neighbour } from "#scripts/client_core/business";

/*
 * What the gear asks of features that load beside it, or not at all. Each is looked up when it is needed, and
 * missing while its feature is.
 */

interface Guide {
  registerTargetHandler(type: string, getter: () => Node | undefined, owner: object): void;
  /** Takes the step that is shown away; its time will come again. */
  interruptGuide(): void;
}

interface Crossover {
  /** Hides one of the pictures on a screen that players look for during the event. */
  addLinkageIcon(icon: { index: number; view: Node; pos: { x: number; y: number } }): void;
}

export const guide = () => neighbour<Guide>("GuideManager");
export const crossover = () => neighbour<Crossover>("Linkage86Manager");
