import { neighbour } from "#scripts/client_core/modules/business";

/*
 * What the gear asks of features that load beside it, or not at all. Each is looked up when it is needed, and
 * missing while its feature is.
 */

export const guide = () => neighbour("GuideManager");
export const crossover = () => neighbour("Linkage86Manager");
