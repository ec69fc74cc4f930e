import type { Node } from "#engine/node";
import { bus } from "#scripts/client_core/business";

/*
 * What the laboratory asks of features that load beside it. Each is looked up when it is needed, and missing while
 * its feature is.
 */

interface Guide {
  // biome-ignore lint/suspicious/noExplicitAny: each target has fields of its own
  registerTargetHandler(type: string, getter: (target: any) => Node | undefined, owner: object): void;
}

const service = <Service>(name: string) => bus.getModule(name as never, false) as Service | undefined;

export const guide = () => service<Guide>("GuideManager");
/** Asks for the pickaxes that have come meanwhile. */
export const mine = () => service<{ reqCheckTiegao(): void }>("MineMessage");
