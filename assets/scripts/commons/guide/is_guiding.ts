import { getFeature } from "#scripts/client_core/modules/business";

/**
 * Whether the tutorial shows a step that the player must follow, or any step if the setting
 * `popWindowcheckForceGuilding` is off. Features make no offers in the meantime.
 */
export const isGuiding = () => getFeature("GuideManager").isGuiding();
