import { randomBytes } from "node:crypto";
import { clock } from "#engine/clock";
import { takeImage } from "#scripts/entity/delta";
import { encodeImage } from "#scripts/entity/image_codec";
import { SYSTEM_USER } from "#scripts/protocol/chat_codes";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { WrittenFields } from "#scripts/protocol/message_fields";
import { isSame } from "#server/accounts";
import type { Connection } from "./connection";
import { seconds, timeZone } from "./days";
import type { GameService } from "./game_service";
import type { Claims } from "./handler";
import { isInhabitant } from "./inhabitants/people";
import { createPlayer } from "./newcomer";
import type { Player } from "./player";
import { Code, Refusal, text, whole } from "./refusal";

type Answer<Name extends "Login" | "Reconnect" | "HeartBeat"> = WrittenFields<(typeof ClientProtocols)[Name]>;

/**
 * `Reason` for a client whose player has moved to another server, which makes its page reload. The window
 * that announces this has a script of its own, which disappears with an update; a page without it reloads by
 * itself. A page loaded between the update and the server's start has the window, and reloads when the player
 * agrees.
 */
const SERVER_SWITCHED = 104;

/** Reads a player ID. Nobody may play as an inhabitant, or as the game itself. */
function playerId(claim: unknown) {
  const id = whole(claim);
  if (isInhabitant(id) || id === SYSTEM_USER) throw new Refusal(Code.InvalidPlayer);
  return id;
}

/** Requests that are accepted before the player is known. */
export const openHandlers = {
  /**
   * May come several times for one login. The record is only sent once, because on a slow connection each
   * copy would take seconds.
   */
  Login(service: GameService, connection: Connection, claims: Claims<"Login">): Answer<"Login"> {
    if (service.closed) return service.closed;
    const userId = playerId(claims.UserId);
    const authorCode = text(claims.AuthorCode);
    if (!service.accounts.isAuthor(userId, authorCode)) throw new Refusal(Code.InvalidPlayer);
    // A restored older copy of the players may lack the account. The page signs up again when it reloads.
    if (service.accounts.isOldPage(userId, authorCode) || !service.accounts.knows(userId)) {
      connection.tickOut(SERVER_SWITCHED);
      throw new Refusal(Code.InvalidPlayer);
    }
    const player = service.players.get(userId) ?? createPlayer(service.players, userId);
    service.enter(player, connection);
    const { record } = player;
    let GamePlayer: Uint8Array | undefined;
    if (!connection.hasRecord) {
      record.Token = randomBytes(24).toString("hex");
      GamePlayer = imageOf(service, player);
      connection.hasRecord = true;
    }
    return { ServerTs: clock.now(), GamePlayer, TargetTimeZone: timeZone(), OxPlayerUid: record.PlayerUid };
  },

  /** Continues after a lost connection. Everything that the client missed is in the record, which is sent. */
  Reconnect(service: GameService, connection: Connection, claims: Claims<"Reconnect">): Answer<"Reconnect"> {
    const player = service.players.get(playerId(claims.PlayerId));
    if (!player || !isSame(player.record.Token, text(claims.Token))) throw new Refusal(Code.InvalidPlayer);
    service.enter(player, connection);
    player.push("SynData", { Buff: imageOf(service, player) });
    return {};
  },

  HeartBeat: (): Answer<"HeartBeat"> => ({ ServerTs: clock.now() }),
};

/** Returns the record as it is at login. */
function imageOf(service: GameService, player: Player) {
  player.record.timeManger.LastLoginTime = seconds();
  service.bringUpToDate(player);
  const image = encodeImage(takeImage(player.record));
  service.players.keepImage(player, image);
  return image;
}
