import { neighbour } from "#scripts/client_core/modules/business";

/*
 * What the laboratory asks of features that load beside it. Each is looked up when it is needed, and missing while
 * its feature is.
 */

export const guide = () => neighbour("GuideManager");
/** Asks for the pickaxes that have come meanwhile. */
export const mine = () => neighbour("MineMessage");
