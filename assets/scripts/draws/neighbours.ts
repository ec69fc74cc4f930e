import { neighbour } from "#scripts/client_core/modules/business";

/*
 * What the summons ask of features that load beside them. Each is looked up when it is needed, and missing while its
 * feature is.
 */

export const guide = () => neighbour("GuideManager");
export const crossover = () => neighbour("Linkage86Manager");
export const ratePrompt = () => neighbour("markData");
