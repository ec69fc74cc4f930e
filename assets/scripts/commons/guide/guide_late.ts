import { neighbour } from "#scripts/client_core/modules/business";

/** Whoever is led by the hand is not greeted with offers. */
export const isGuiding = () => neighbour("GuideManager").isGuiding();
