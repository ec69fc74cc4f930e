import { neighbour } from "#scripts/client_core/modules/business";
import type { GamePlayer } from "#scripts/entity/game_player";

/*
 * What the data managers here ask of each other in circles, and of the features' managers, which load after them.
 * Each is looked up when it is needed, and missing while its feature is.
 */

/** The player's record. Empty before the login, never missing. */
export const gamePlayer = () =>
  (neighbour("GameDataPlayer") as { getGamePlayer(): GamePlayer }).getGamePlayer();
