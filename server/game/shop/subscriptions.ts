import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { Handlers } from "../handler";
import { requireInteger, requireIntegers, requireRow } from "../request_error";
import { tables } from "../tables";

/** Stores which notifications the player wants, and when they were asked. This server doesn't send any. */
function subscribe({ subscribeMgr }: GamePlayer, ids: readonly unknown[], claimedState: unknown) {
  const state = Number(requireInteger(claimedState) > 0);
  for (const { ID } of ids.map((id) => requireRow(tables.SubscribeConfigData, id))) {
    const subscription = subscribeMgr.getOrCreate(ID);
    subscription.state = state;
    // Also store the time for players who have declined, so that they aren't asked again for a while.
    subscription.lastPopup = clock.now();
  }
}

export const handlers: Handlers = {
  ReportSubscribe({ record }, { Id, State }) {
    subscribe(record, [Id], State);
  },

  ReportSubscribeMulti({ record }, { Id, State }) {
    subscribe(record, requireIntegers(Id), State);
  },
};
