import { neighbour } from "#scripts/client_core/modules/business";

export const crossover = () => neighbour("Linkage86Manager");
