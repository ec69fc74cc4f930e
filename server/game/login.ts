import { randomBytes } from "node:crypto";
import { clock } from "#engine/clock";
import { takeSnapshot } from "#scripts/entity/delta";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { SYSTEM_USER_ID } from "#scripts/protocol/chat_codes";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseInput } from "#scripts/protocol/message_fields";
import { isSameSecret } from "#server/accounts";
import type { Connection } from "./connection";
import { getNowInSeconds, getTimeZone } from "./days";
import type { GameService } from "./game_service";
import type { UncheckedFields } from "./handler";
import { isInhabitant } from "./inhabitants/player_directory";
import { createPlayer } from "./new_player";
import type { Player } from "./player";
import { Code, RequestError, requireInteger, requireText } from "./request_error";

type LoginResponse<Name extends "Login" | "Reconnect" | "HeartBeat"> = ResponseInput<
  (typeof ClientProtocols)[Name]
>;

/**
 * `Reason` for a client whose player has moved to another server. The client announces this in a window, and
 * reloads its page when the player agrees. If an update has removed the window's script before the page has
 * loaded it, the page reloads by itself.
 */
const SERVER_SWITCHED_REASON = 104;

/** Reads a player ID. Refuses the IDs of inhabitants and of the game itself. */
function requirePlayerId(value: unknown) {
  const id = requireInteger(value);
  if (isInhabitant(id) || id === SYSTEM_USER_ID) throw new RequestError(Code.InvalidPlayer);
  return id;
}

/** Requests that are accepted before the player is known. */
export const loginHandlers = {
  /**
   * Logs a player in. Clients may send this several times for one login, but the record is only sent once,
   * because on a slow connection each copy would take seconds.
   */
  Login(
    service: GameService,
    connection: Connection,
    fields: UncheckedFields<"Login">,
  ): LoginResponse<"Login"> {
    if (service.closedResponse) return service.closedResponse;
    const userId = requirePlayerId(fields.UserId);
    const authorCode = requireText(fields.AuthorCode);
    // Show no error, because the page signs in again by itself if a new sign-in code has ended its login.
    if (!service.accounts.isAuthor(userId, authorCode)) throw new RequestError(Code.NotServed);
    // Make the page reload and sign up again. A restored older copy of the players may lack the account.
    if (service.accounts.isOldPage(userId, authorCode) || !service.accounts.hasAccount(userId)) {
      connection.disconnect(SERVER_SWITCHED_REASON);
      throw new RequestError(Code.InvalidPlayer);
    }
    const player = service.players.get(userId) ?? createPlayer(service.players, userId);
    service.enter(player, connection);
    player.isLoggingIn = true;
    const { record } = player;
    let GamePlayer: Uint8Array | undefined;
    if (!connection.hasRecord) {
      record.Token = randomBytes(24).toString("hex");
      GamePlayer = createLoginSnapshot(service, player);
      connection.hasRecord = true;
    }
    return {
      ServerTs: clock.now(),
      GamePlayer,
      TargetTimeZone: getTimeZone(),
      OxPlayerUid: record.PlayerUid,
    };
  },

  /**
   * Continues after a lost connection. Sends the whole record, because it contains everything that the client
   * missed.
   */
  Reconnect(
    service: GameService,
    connection: Connection,
    fields: UncheckedFields<"Reconnect">,
  ): LoginResponse<"Reconnect"> {
    const player = service.players.get(requirePlayerId(fields.PlayerId));
    if (!player || !isSameSecret(player.record.Token, requireText(fields.Token)))
      throw new RequestError(Code.InvalidPlayer);
    service.enter(player, connection);
    player.push("SynData", { Buff: createLoginSnapshot(service, player) });
    return {};
  },

  HeartBeat: (): LoginResponse<"HeartBeat"> => ({ ServerTs: clock.now() }),
};

/** Brings the player up to date, and returns their encoded record. */
function createLoginSnapshot(service: GameService, player: Player) {
  player.record.timeManger.LastLoginTime = getNowInSeconds();
  service.bringUpToDate(player);
  const snapshot = encodeSnapshot(takeSnapshot(player.record));
  service.players.saveSnapshot(player, snapshot);
  return snapshot;
}
