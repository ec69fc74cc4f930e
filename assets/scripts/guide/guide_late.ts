import { neighbour } from "#scripts/client_core/modules/business";

/** The manager makes the view, and the view tells the manager. */
export const guideManager = () => neighbour("GuideManager");

/** Whoever is led by the hand is not greeted with offers. */
export const isGuiding = () => guideManager()?.isGuiding() ?? false;
