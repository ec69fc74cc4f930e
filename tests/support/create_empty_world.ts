import { Players } from "#server/game/players";
import { Store } from "#server/store";

/** Returns the players of a new world, which nobody has entered yet. */
export const createEmptyWorld = () => new Players(new Store());
