import { Players } from "#server/game/players";
import { Store } from "#server/store";

/** The players of a world that nobody has entered yet. */
export const emptyWorld = () => new Players(new Store());
