import { getFeature } from "#scripts/client_core/modules/business";

/** Whether the tutorial is guiding the player. No offers are shown in the meantime. */
export const isGuiding = () => getFeature("GuideManager").isGuiding();
