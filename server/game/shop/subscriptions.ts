import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { Handlers } from "../handler";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";

/** Notes what the player wants to be told of, and when that was asked. Nobody sends notifications from here. */
function subscribe({ subscribeMgr }: GamePlayer, ids: readonly unknown[], claimedState: unknown) {
  const state = Number(whole(claimedState) > 0);
  const wanted = ids.map(whole);
  if (wanted.some((id) => !tables.SubscribeConfigData.getOne(id))) throw new Refusal(Code.IllegalParameter);
  for (const id of wanted) {
    const subscription = subscribeMgr.open(id);
    subscription.state = state;
    // Who has just said no is not asked again for a while either.
    subscription.lastPopup = clock.now();
  }
}

export const handlers: Handlers = {
  ReportSubscribe({ record }, { Id, State }) {
    subscribe(record, [Id], State);
  },

  ReportSubscribeMulti({ record }, { Id, State }) {
    if (!Array.isArray(Id)) throw new Refusal(Code.IllegalParameter);
    subscribe(record, Id, State);
  },
};
