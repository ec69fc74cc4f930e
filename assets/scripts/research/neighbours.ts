import type { Node } from "#engine/node";
import { neighbour } from "#scripts/client_core/business";

/*
 * What the laboratory asks of features that load beside it. Each is looked up when it is needed, and missing while
 * its feature is.
 */

interface Guide {
  // biome-ignore lint/suspicious/noExplicitAny: each target has fields of its own
  registerTargetHandler(type: string, getter: (target: any) => Node | undefined, owner: object): void;
}

export const guide = () => neighbour<Guide>("GuideManager");
/** Asks for the pickaxes that have come meanwhile. */
export const mine = () => neighbour<{ reqCheckTiegao(): void }>("MineMessage");
