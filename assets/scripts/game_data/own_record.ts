import { neighbour } from "#scripts/client_core/modules/business";

/** The player's record, empty before the login. Its manager loads after whoever imports this. */
export const gamePlayer = () => neighbour("GameDataPlayer").getGamePlayer();
