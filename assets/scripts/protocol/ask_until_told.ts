import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ask, CONNECTION_LOST } from "./ask";
import type { MessageName } from "./client_protocols";

/**
 * Resolves after the next login. The player's record then shows what became of requests whose response was
 * lost.
 */
export const nextLogin = () =>
  new Promise<void>((resolve) => Notifier.listen(GameEventType.GAME_PLAYER_INIT, resolve, undefined, true));

/**
 * Like `ask`, for data that a screen shows and that changes nothing. If the response is lost with the
 * connection, the request is repeated after the next login. The screen may be closed by then.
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
