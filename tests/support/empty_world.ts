import { join } from "node:path";
import { Players } from "#server/game/players";
import { temporaryFolder } from "./temporary_folder";

/** The players of a world that nobody has entered yet. */
export const emptyWorld = () => new Players(join(temporaryFolder(), "players"));
