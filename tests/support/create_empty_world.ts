import { Players } from "#server/game/players";
import { Store } from "#server/store";

/** Returns the `Players` of a new world, in which no player exists yet. */
export const createEmptyWorld = () => new Players(new Store());
