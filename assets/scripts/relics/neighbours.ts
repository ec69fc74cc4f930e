import type { Node } from "#engine/node";
import { bus } from "#scripts/client_core/business";

/* What the relics ask of features that load beside them, or not at all. */

interface Guide {
  registerTargetHandler(type: string, getter: () => Node | undefined, owner: object): void;
}

interface Crossover {
  /** Hides one of the pictures on a screen that players look for during the event. */
  addLinkageIcon(icon: { index: number; view: Node; pos: { x: number; y: number }; rotate: number }): void;
}

const service = <Service>(name: string) => bus.getModule(name as never, false) as Service | undefined;

export const guide = () => service<Guide>("GuideManager");
export const crossover = () => service<Crossover>("Linkage86Manager");
