import { neighbour } from "#scripts/client_core/modules/business";

/* What the relics ask of features that load beside them, or not at all. */

export const guide = () => neighbour("GuideManager");
export const crossover = () => neighbour("Linkage86Manager");
