import { GameDataPlayer } from "./gamedata_player";

/** The player's record; empty before the login. */
export const gamePlayer = () => GameDataPlayer.getGamePlayer();
