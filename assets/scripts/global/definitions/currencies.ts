import { Const } from "./const2";

/** IDs of gems and coins. The server has the same in `server/game/items.ts`. */
export const { item_11011001: GEM_ID, item_11011002: COIN_ID } = Const.ITEMS;
