import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ask, CONNECTION_LOST } from "./ask";
import type { MessageName } from "./client_protocols";

/** The record then tells what became of a request whose answer was lost with its connection. */
export const nextLogin = () =>
  new Promise<void>((resolve) => Notifier.listen(GameEventType.GAME_PLAYER_INIT, resolve, undefined, true));

/**
 * Like `ask`, for what a screen shows and that changes nothing: when the answer was lost with its connection, it asks
 * again after the next login. The screen may be closed by then.
 */
export async function askUntilTold<Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof ask<Name>>[1] = {},
) {
  for (;;) {
    const answer = await ask(name, fields);
    if (answer.Code !== CONNECTION_LOST) return answer;
    await nextLogin();
  }
}
