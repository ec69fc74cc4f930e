import { neighbour } from "#scripts/client_core/modules/business";
import type { GamePlayer } from "#scripts/entity/game_player";

/*
 * What the data managers here ask of each other in circles, and of the features' managers, which load after them.
 * Each is looked up when it is needed, and missing while its feature is.
 */

/** The player's record. Empty before the login, never missing. */
export const gamePlayer = () =>
  (neighbour("GameDataPlayer") as { getGamePlayer(): GamePlayer }).getGamePlayer();

export const taskManager = () => neighbour("GameDataTask");
export const roster = () => neighbour("gamedata_role");
export const vip = () => neighbour("VipData");
export const guild = () => neighbour("GuildManager");
export const activities = () => neighbour("ActivityDataManager");
export const celebration = () => neighbour("CeleTaskData");
export const adRewards = () => neighbour("ButtonEventInterface");
