import { once } from "node:events";
import { WebSocket } from "ws";
import { GameEntity } from "#scripts/entity/game_entity";
import { pruneTo } from "#scripts/entity/prune";
import { ClientProtocols, ClientProtocolsProto, type MessageName } from "#scripts/protocol/client_protocols";
import { orderFields, readResponse, splitFrames, writeFrame } from "#scripts/protocol/frame_codec";
import { pack } from "#scripts/protocol/message_pack";

// biome-ignore lint/suspicious/noExplicitAny: a test knows what it asked for
type AnyResponse = Record<string, any>;

/** A client on a real socket, which updates its record from the server's messages, as the game does. */
export class PlayerClient {
  readonly record = new GameEntity.GamePlayer();
  /** Names of all received messages, one list per socket message. */
  readonly receivedNames: string[][] = [];
  private pendingResponses: { name: MessageName; resolve: (response: AnyResponse) => void }[] = [];

  private constructor(private readonly socket: WebSocket) {
    socket.on("message", (data: Buffer) => this.receive(data));
  }

  static async connect(port: number) {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/`);
    const client = new PlayerClient(socket);
    await once(socket, "open");
    return client;
  }

  /**
   * Waits for a response or a push. If a message has no response, or one without a `Code`, its refusal
   * arrives as `ErrorMsg`.
   */
  waitForMessage(name: MessageName): Promise<AnyResponse> {
    return new Promise((resolve) => {
      this.pendingResponses.push({ name, resolve });
    });
  }

  send(name: MessageName, fields: object = {}) {
    const info = ClientProtocols[name];
    this.socket.send(writeFrame(info.protoId, 12345, pack(orderFields(info, fields))));
  }

  sendBytes(bytes: Uint8Array) {
    this.socket.send(bytes);
  }

  request(name: MessageName, fields: object = {}) {
    this.send(name, fields);
    return this.waitForMessage(name);
  }

  async close() {
    this.socket.close();
    await once(this.socket, "close");
  }

  get isOpen() {
    return this.socket.readyState === WebSocket.OPEN;
  }

  private receive(data: Buffer) {
    const messages = splitFrames(data).frames.map((frame) => {
      const info = ClientProtocolsProto[-frame.id];
      if (!info) throw new Error(`unknown message ${frame.id}`);
      return { name: info.className as MessageName, answer: readResponse(info, frame.body) as AnyResponse };
    });
    this.receivedNames.push(messages.map(({ name }) => name));
    for (const { name, answer: response } of messages) {
      if (name === "SynData") this.record.MsgReadFromBuffer(response.Buff);
      if (name === "Login" && response.GamePlayer) {
        pruneTo(this.record, response.GamePlayer);
        this.record.MsgReadFromBuffer(response.GamePlayer, true);
      }
      const index = this.pendingResponses.findIndex((each) => each.name === name);
      if (index >= 0) this.pendingResponses.splice(index, 1)[0].resolve(response);
    }
  }
}
