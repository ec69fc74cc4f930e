import { createHash } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import { clock } from "#engine/clock";
import {
  type ChatMessage,
  type ChatRequestName,
  type ChatResponse,
  decodeChat,
} from "#scripts/protocol/chat_codec";
import { CommonOpCode, OWN_APP_IDS } from "#scripts/protocol/chat_codes";
import { maxChatRequestBytes } from "#scripts/protocol/chat_schema";
import { DEFAULT_MAX_BYTES } from "#scripts/protocol/message_proto_info";
import { isSameSecret } from "#server/accounts";
import { getClientAddress } from "#server/client_address";
import type { GameService } from "#server/game/game_service";
import { getPlayerDirectory } from "#server/game/inhabitants/player_directory";
import { markAuthenticated, type WebServer } from "#server/http";
import { logFailure, runEvery, warnDaily } from "#server/run_safely";
import { receiveMessages } from "#server/socket_messages";
import { handlers as channelHandlers, getInitialChannels } from "./channels";
import { ChatClient } from "./chat_client";
import { type ChatHandlers, ChatRequestError, createFailure, createSuccess } from "./chat_handler";
import { ChatStore, type Message } from "./chat_store";
import { handlers as friendHandlers } from "./friends";
import { handlers as groupHandlers } from "./groups";
import { handlers as messageHandlers, pushMissedMessages } from "./messages";
import { handlers as profileHandlers } from "./profiles";
import { handlers as reportHandlers } from "./reports";
import { SmallTalk } from "./small_talk";

const handlers: ChatHandlers = {
  ...channelHandlers,
  ...friendHandlers,
  ...groupHandlers,
  ...messageHandlers,
  ...profileHandlers,
  ...reportHandlers,
};

/** Milliseconds between two checks whether an inhabitant has something to say. */
const POLL_MS = 5000;

type AnyHandler = (client: ChatClient, request: object, chat: ChatService) => object | undefined;

const md5 = (text: string) => createHash("md5").update(text).digest("hex");

/** The chat. Each player has a socket for it, separate from the game's. */
export class ChatService {
  readonly store: ChatStore;
  /** Called when a player has subscribed to more channels. */
  onSubscribed = () => {};
  /** Called when a player has sent a message. */
  onMessage: (message: Message) => void = () => {};
  private readonly online = new Map<number, ChatClient>();

  constructor(readonly game: GameService) {
    this.store = new ChatStore(game.players);
  }

  get players() {
    return this.game.players;
  }

  /** Returns a player or an inhabitant. */
  findPerson(id: number) {
    return getPlayerDirectory(this.players).find(id);
  }

  getClients() {
    return [...this.online.values()];
  }

  getClient(id: number) {
    return this.online.get(id);
  }

  isOnline = (id: number) => this.online.has(id);

  connect = (socket: WebSocket, request: IncomingMessage, address: URL) => {
    const client = this.identify(socket, address, getClientAddress(request));
    if (!client) return socket.close();
    const { id } = client;
    markAuthenticated(socket, id);
    receiveMessages(socket, (bytes) => {
      // Ignore this client if the player has since connected with another one.
      if (this.online.get(id) === client) this.receive(client, bytes);
    });
    socket.on("close", () => {
      if (this.online.get(id) === client) this.online.delete(id);
    });

    const previous = this.online.get(id);
    previous?.push("AnotherLoginPush", { uid: id });
    previous?.disconnect();
    this.online.set(id, client);
    client.push("LoginResultPush", {
      result: createSuccess(CommonOpCode.LoginSuccess),
      userId: id,
      serverTime: clock.now(),
    });
    this.store.limitTalks(id);
    client.push("InitPush", getInitialChannels(this, client));
    pushMissedMessages(this, client);
    this.deliver();
  };

  /** Saves all changes, and then sends each client its queued messages. */
  deliver() {
    this.game.deliver();
    for (const client of this.getClients()) client.flush();
  }

  /**
   * Creates the player's client if the URL proves their identity, otherwise returns undefined. The URL's
   * signature is made of public values, so its path holds another proof that only the player's game client
   * knows. URLs end up in logs, so this proof only opens the chat, and only until the next login.
   */
  private identify(socket: WebSocket, { pathname, searchParams }: URL, ipAddress?: string) {
    const [appId, roleId, signTime, sign] = ["appId", "roleId", "signTime", "sign"].map(
      (name) => searchParams.get(name) ?? "",
    );
    const [, , proof = ""] = pathname.split("/");
    const player = this.game.findOnlinePlayer(Number(roleId));
    const isSigned = sign === md5(md5(appId + roleId) + signTime);
    const hasProof = player && isSameSecret(md5(player.record.Token), proof);
    return hasProof && isSigned && OWN_APP_IDS.includes(Number(appId))
      ? new ChatClient(player, Number(appId), socket, this.store, ipAddress)
      : undefined;
  }

  private receive(client: ChatClient, bytes: Uint8Array) {
    client.confirmReceivedMessages();
    this.handleFrame(client, bytes);
    this.deliver();
  }

  private handleFrame(client: ChatClient, bytes: Uint8Array) {
    try {
      const { msgId, msgData, reqId } = decodeChat("NetMsg", bytes);
      if (!Object.hasOwn(handlers, msgId)) return warnDaily("A client sent an unknown chat request.");
      const name = msgId as ChatRequestName;
      const responseName = name.replace(/Req$/, "Ret") as ChatResponse<ChatRequestName>;
      const isTooLong = msgData.length > (maxChatRequestBytes[name] ?? DEFAULT_MAX_BYTES);
      const response = isTooLong
        ? { result: createFailure(CommonOpCode.CommonInvalidArgs) }
        : this.handleRequest(name, client, decodeChat(name, msgData));
      client.respond(responseName, response, reqId);
    } catch (error) {
      warnDaily("A client sent a chat request that cannot be decoded:", (error as Error).message);
    }
  }

  private handleRequest(name: ChatRequestName, client: ChatClient, request: ChatMessage<ChatRequestName>) {
    try {
      return { result: createSuccess(), ...(handlers[name] as AnyHandler)(client, request, this) };
    } catch (error) {
      if (error instanceof ChatRequestError) return { result: createFailure(error.code) };
      logFailure(name, error);
      this.players.rollBackTurn();
      for (const each of this.getClients()) each.rollBack();
      return { result: createFailure(CommonOpCode.CommonStatusError) };
    }
  }
}

/** Serves the chat on the game's port, where clients expect it. */
export function serveChat(webServer: WebServer, game: GameService) {
  const service = new ChatService(game);
  const smallTalk = new SmallTalk(service);
  service.onSubscribed = () => smallTalk.continueConversations();
  service.onMessage = (message) => smallTalk.answerPrivateMessage(message);
  runEvery(POLL_MS, "Writing the inhabitants' chat messages", () => {
    smallTalk.continueConversations();
    service.deliver();
  });
  webServer.socket("/chat/", service.connect);
  return service;
}
