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
 * `Reason` of a client whose player has moved. The window that tells of it has a script of its own, which is gone with
 * the old build: a page that misses it starts anew by itself. One that was loaded between the build and the start of these
 * services has the window, and starts anew when its player agrees.
 */
const SERVER_SWITCHED = 104;

/** Nobody plays as one of the inhabitants, nor under the id by which clients know the game itself. */
function playerId(claim: unknown) {
  const id = whole(claim);
  if (isInhabitant(id) || id === SYSTEM_USER) throw new Refusal(Code.InvalidPlayer);
  return id;
}

/** What a connection may say before it is known whose it is. */
export const openHandlers = {
  /** May come several times for one login. On a slow line each copy of the record would cost seconds. */
  Login(service: GameService, connection: Connection, claims: Claims<"Login">): Answer<"Login"> {
    if (service.closed) return service.closed;
    const userId = playerId(claims.UserId);
    const authorCode = text(claims.AuthorCode);
    if (!service.accounts.isAuthor(userId, authorCode)) throw new Refusal(Code.InvalidPlayer);
    // An older copy of the players may lack his account. A page signs up for it again as it starts.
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

  /** Goes on where a lost connection ended. What it missed comes with the whole record. */
  Reconnect(service: GameService, connection: Connection, claims: Claims<"Reconnect">): Answer<"Reconnect"> {
    const player = service.players.get(playerId(claims.PlayerId));
    if (!player || !isSame(player.record.Token, text(claims.Token))) throw new Refusal(Code.InvalidPlayer);
    service.enter(player, connection);
    player.push("SynData", { Buff: imageOf(service, player) });
    return {};
  },

  HeartBeat: (): Answer<"HeartBeat"> => ({ ServerTs: clock.now() }),
};

/** The record as it is when the player comes in. */
function imageOf(service: GameService, player: Player) {
  player.record.timeManger.LastLoginTime = seconds();
  service.bringUpToDate(player);
  const image = encodeImage(takeImage(player.record));
  service.players.keepImage(player, image);
  return image;
}
