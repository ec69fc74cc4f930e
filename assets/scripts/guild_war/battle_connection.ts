import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/network/tcp_event";
import { ConnectState, SocketConnect } from "#scripts/client_core/network/socket_connect";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocolsProto, type MessageName } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { CONNECTION_LOST, endGuildWarRequests, sendRequest } from "#scripts/protocol/send_request";

/**
 * IDs of the messages that go to the battle server. 6212 and 6213 go to the game server, because they are
 * also needed while the player isn't on the map.
 */
const BATTLE_MESSAGE_IDS = [...Array.from({ length: 12 }, (_, index) => 6200 + index), 6214];

/**
 * Connection to the battle server, which runs the guild war's map. It exists in addition to the connection to
 * the game server.
 */
export class BattleConnection {
  private _socket?: SocketConnect;

  constructor(
    private readonly onOpen: () => void,
    private readonly onConnectionLost: () => void,
  ) {}

  init() {
    for (const id of BATTLE_MESSAGE_IDS) {
      if (ClientProtocolsProto[id]) ClientMessageHandle.setProtocolSender(id, (frame) => this.sendMsg(frame));
    }
  }

  sendMsg(frame: Uint8Array) {
    this._socket?.sendMsg(frame);
  }

  /** Like the global `sendRequest`, but fails immediately if the connection isn't open. */
  async sendRequest<Name extends MessageName>(name: Name, fields?: Parameters<typeof sendRequest<Name>>[1]) {
    if (this._socket?.connectStatus !== ConnectState.Open)
      return { Code: CONNECTION_LOST } as Awaited<ReturnType<typeof sendRequest<Name>>>;
    return sendRequest(name, fields);
  }

  /** Connects to an address. If that connection is already open, it is kept and `onOpen` is called again. */
  connectServer(url: string) {
    const { _socket: socket } = this;
    if (!socket) {
      this._socket = SocketConnect.createConnect({
        url,
        onOpen: () => this.onOpen(),
        onMsg: ({ data }) => this.receive(data),
        onClose: () => this.handleLostConnection(),
        onError: () => this.handleLostConnection(),
        sendHeartBeat() {},
      });
      return;
    }
    if (socket.connectStatus === ConnectState.Open) {
      if (socket.url === url) return this.onOpen();
      socket.close("change url");
    }
    socket.url = url;
    socket.connect(url);
  }

  disconnect(reason = "exit") {
    this._socket?.close(reason);
    this._socket = undefined;
    endGuildWarRequests();
  }

  private handleLostConnection() {
    endGuildWarRequests();
    this.onConnectionLost();
  }

  private receive(bytes: ArrayBuffer) {
    const messages = ClientMessageHandle.handleMessage(bytes);
    Notifier.trigger(FrameEvent.TCP_RECEIVE, { data: messages });
    // Handle each message on its own in the next frame, so that an error in one doesn't stop the others.
    for (const message of messages) scheduler.once(message, () => messageManager.onResponse(message));
  }
}
