import { getFeature } from "#scripts/client_core/modules/business";

/**
 * Whether the tutorial shows a step that the player has to follow. Features make no offers in the meantime.
 * With `popWindowcheckForceGuilding` off, any step counts.
 */
export const isGuiding = () => getFeature("GuideManager").isGuiding();
