import type { ItemCount } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { COIN_ID, GEM_ID } from "../items";
import { requireText } from "../request_error";

declare module "../player" {
  interface ServerState {
    /** Codes that the player has already redeemed. */
    redeemedCodes?: string[];
  }
}

const STRIPED_FRAME_ID = 11141001;
const TITLE_ID = 11142001;
const BUBBLE_ID = 11143001;

const createSingleItem = (itemId: number) => ({ itemId, count: 1 });

/** Rewards by code. They are for players who try the game on this server. */
const rewardsByCode: Record<string, ItemCount[] | undefined> = {
  GLOOPS: [
    { itemId: GEM_ID, count: 500 },
    { itemId: COIN_ID, count: 10_000 },
  ],
  DRESSUP: [createSingleItem(STRIPED_FRAME_ID), createSingleItem(TITLE_ID), createSingleItem(BUBBLE_ID)],
};

/**
 * Response code for a redeem code that doesn't exist or was already used. It isn't in `errorTexts`, so the
 * client shows its text for invalid codes.
 */
const UNKNOWN_CODE = 5780;

export const handlers: Handlers = {
  CDK({ record, serverState }, { Code }) {
    const code = requireText(Code).trim().toUpperCase();
    const rewards = Object.hasOwn(rewardsByCode, code) ? rewardsByCode[code] : undefined;
    serverState.redeemedCodes ??= [];
    if (!rewards || serverState.redeemedCodes.includes(code)) return { Code: UNKNOWN_CODE };
    serverState.redeemedCodes.push(code);
    return { Rewards: give(record, rewards) };
  },
};
