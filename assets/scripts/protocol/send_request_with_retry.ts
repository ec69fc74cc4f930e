import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { MessageName } from "./client_protocols";
import { CONNECTION_LOST, sendRequest } from "./send_request";

/**
 * Resolves after the next login. The player's record then shows what became of requests whose response was
 * lost.
 */
export const waitForLogin = () =>
  new Promise<void>((resolve) => Notifier.listen(GameEventType.GAME_PLAYER_INIT, resolve, undefined, true));

/**
 * Like `sendRequest`, for requests that only load data for a screen. If the response is lost with the
 * connection, the request is repeated after the next login. The screen may be closed by then.
 */
export async function sendRequestWithRetry<Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof sendRequest<Name>>[1] = {},
) {
  for (;;) {
    const response = await sendRequest(name, fields);
    if (response.Code !== CONNECTION_LOST) return response;
    await waitForLogin();
  }
}
