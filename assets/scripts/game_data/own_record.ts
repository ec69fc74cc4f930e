import { GameDataPlayer } from "./gamedata_player";

/** Returns the player's record; empty before the login. */
export const getPlayerRecord = () => GameDataPlayer.getGamePlayer();
