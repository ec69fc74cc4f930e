import { randomUUID } from "node:crypto";
import { EventEmitter } from "node:events";
import { net } from "#engine/net";
import { IMSdk } from "#scripts/chat/im/im_sdk";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import { type ChatItem, emMessageChangePath } from "#scripts/commons/chat/im_models";
import { getServerRegion } from "#scripts/protocol/chat_codes";
import { ChatService } from "#server/chat/chat_service";
import { Connection } from "#server/game/connection";
import type { GameService } from "#server/game/game_service";
import { createPlayer } from "#server/game/new_player";
import { waitForResponses } from "../support/wait_for_responses";

const CHAT_ADDRESS = "ws://services/chat";
const APP_ID = 10050;

const getCountsByChannel = (count: number) => ({ 1: count, 2: count, [-1]: count, [-3]: count });

/**
 * The client's end of a chat connection that stays within the process. The server's messages arrive with a
 * short delay.
 */
class ChatConnection {
  onopen?: () => void;
  onclose?: () => void;
  onmessage?: (event: { data: ArrayBuffer }) => void;
  binaryType = "";
  /** Whether the server's messages no longer arrive, although neither side has noticed it yet. */
  isStalled = false;
  private isOpen = true;
  readonly server = Object.assign(new EventEmitter(), {
    send: (bytes: Uint8Array) =>
      queueMicrotask(
        () => this.isOpen && !this.isStalled && this.onmessage?.({ data: new Uint8Array(bytes).buffer }),
      ),
    close: () => queueMicrotask(() => this.close()),
    terminate: () => this.close(),
  });

  constructor(chat: ChatService, address: string, remoteAddress: string) {
    queueMicrotask(() => {
      this.onopen?.();
      chat.connect(
        this.server as never,
        { headers: {}, socket: { remoteAddress } } as never,
        new URL(address),
      );
    });
  }

  send(bytes: Uint8Array) {
    if (this.isOpen) this.server.emit("message", Buffer.from(bytes), true);
  }

  close() {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.server.emit("close");
    this.onclose?.();
  }
}

/** Another player's chat client, which runs without the game. */
class Chatter extends IMSdk {
  connection?: ChatConnection;
  /** Messages that were received or sent, in the order in which the client reported them. */
  receivedMessages: string[] = [];

  constructor(
    readonly id: number,
    private readonly url: string,
  ) {
    super();
    this.Init();
    this.setUserInfo({ userId: id, serverId: 1 });
    this.addMessageChangeListener((_type, _channel, path, _list, item) => {
      if (item)
        this.receivedMessages.push(`${emMessageChangePath[path]} ${item.messageInfo.commonPart?.content}`);
    });
  }

  override setupConfig() {
    return {
      appId: APP_ID,
      serverId: "1",
      appVersion: "",
      sdkVersion: "1.0",
      pf: "wx",
      url: this.url,
      heartBeatDelta: 60,
      historyCount: getCountsByChannel(50),
      historyRefreshCount: getCountsByChannel(30),
    };
  }

  override setupWorldChannelId() {
    return getServerRegion(APP_ID, 1);
  }

  override enableActivityChannel() {
    return true;
  }

  /** Returns all messages of a channel that the client has. */
  getMessagesIn(channelId = this.worldChannelId) {
    const getText = ({ messageInfo }: ChatItem) => messageInfo.commonPart?.content;
    return (this.chatData?.getHistoryChatMessageList(channelId) ?? []).map(getText);
  }

  getMessagesWith(other: Chatter) {
    return this.getMessagesIn(this.changeGameUserIdToChatChannelId(other.id));
  }
}

/** Opens a chat server next to a game server. The game's own clients can connect to it as well. */
export function openChat(game: GameService) {
  const chat = new ChatService(game);
  const openOtherSocket = net.openSocket;
  const connections: ChatConnection[] = [];
  let isClosed = false;
  let nextRemoteAddress = "";
  net.openSocket = (address) => {
    if (!address.startsWith(CHAT_ADDRESS)) return openOtherSocket(address);
    if (isClosed) throw new Error("the chat server is down");
    const connection = new ChatConnection(chat, address, nextRemoteAddress);
    connections.push(connection);
    return connection as never;
  };

  /** Adds a player to the game who may write in the chat. */
  const enterGame = (id: number, nick = `Player ${id}`, address?: string) => {
    const player = game.players.get(id) ?? createPlayer(game.players, id);
    player.record.Token ||= randomUUID();
    player.record.StringPropMgr.nick = nick;
    player.record.PayStatsManager.TotalPayCNY = 1;
    const socket = Object.assign(new EventEmitter(), { send() {}, close() {}, terminate() {} });
    game.enter(player, new Connection(game, socket as never, "", address));
    game.settleOnlinePlayers();
    return player;
  };

  return {
    chat,
    /** Settings for the game's own client. */
    settings: { closeChat: 0, chatServerOnline: `${CHAT_ADDRESS}/{proof}`, chatAppIdTest: APP_ID },
    enterGame,
    /** Adds a player to the game, and connects them to the chat. */
    async connectPlayer(id: number, nick?: string, address = "192.0.2.1") {
      nextRemoteAddress = address;
      const { record } = enterGame(id, nick, address);
      const chatter = new Chatter(id, `${CHAT_ADDRESS}/${EncodeDecode.hex_md5(record.Token)}`);
      await chatter.connectChatRoom();
      chatter.connection = connections.at(-1);
      await waitForResponses();
      return chatter;
    },
    /** Refuses new connections until `acceptConnections`. */
    close: () => {
      isClosed = true;
    },
    /** Closes all open connections, and refuses new ones until `acceptConnections`. */
    closeAllConnections() {
      isClosed = true;
      for (const connection of connections) connection.close();
    },
    acceptConnections: () => {
      isClosed = false;
    },
    getLastConnection: () => connections.at(-1),
  };
}

export type { Chatter };
