import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { SocketMessage } from "#scripts/client_core/network/frame_tcp";
import { Log } from "#scripts/client_core/reports/log";
import "#scripts/client_core/network/tcp_event";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { ClientProtocols, ClientProtocolsProto, type MessageName } from "./client_protocols";
import { orderFields, readResponse, splitFrames, writeFrame } from "./frame_codec";
import "./message_events";
import { toLoggable } from "./message_log";
import { pack } from "./message_pack";
import type { MessageInfo } from "./message_proto_info";
import { SendCache } from "./send_cache";

const TAG = "[TCPClient]";

/** Messages that may contain the player's record, and with it the token that gives access to the account. */
const SECRET_MESSAGE_IDS = new Set<number>([
  ClientProtocols.Login.protoId,
  ClientProtocols.Reconnect.protoId,
  ClientProtocols.SynData.protoId,
]);

export interface DecodedMessage extends SocketMessage {
  className: string;
  /** The player that the message is meant for. */
  userId: number;
}

type ProtocolSender = (bytes: Uint8Array) => void;

/** Encodes requests to the game server, and decodes its messages. */
class MessageHandle extends SendCache {
  /** Senders of the messages that aren't sent over the game socket, by message ID. */
  protoSenders = new Map<number, ProtocolSender>();

  setProtocolSender(protoId: number, sender: ProtocolSender) {
    this.protoSenders.set(protoId, sender);
  }

  /** Sends a request. `fields` is an object by field name, or a list that is ready to be sent. */
  sendTcp(info: MessageInfo | undefined, fields: object = {}) {
    if (!info) return;
    const { protoId, className, param } = info;
    // Don't log the check of a fight: it contains every hit, which is too long.
    if (DEBUG_MODEL && protoId !== ClientProtocols.FightDataCheck.protoId) {
      Log.d(TAG, `=> Send Msg: ${className}[${protoId}] =>`, toLoggable(fields, param));
    }
    const data = orderFields(info, fields);
    const bytes = writeFrame(protoId, UserInfo.playerId ?? Number.NaN, pack(data));
    const sender = this.protoSenders.get(protoId);
    if (sender) {
      sender(bytes);
    } else {
      this.checkAddCache(protoId, bytes, fields);
      Notifier.trigger(FrameEvent.TCP_MSG_INFO, { byteLength: bytes.length, receive: false });
      core.TCP.sendMsg(bytes);
    }
    if (protoId === ClientProtocols.HeartBeat.protoId) return;
    // Keep the values out of the log, because they may contain secrets.
    Notifier.nextNoInfoLog = true;
    Notifier.trigger(FrameEvent.TCP_SEND, { data });
  }

  /**
   * Decodes the messages in a socket message. Reports and skips unreadable ones. If the length of a message
   * is wrong, all messages after it are lost.
   */
  handleMessage(message: ArrayBuffer | Uint8Array): DecodedMessage[] {
    const bytes = message instanceof Uint8Array ? message : new Uint8Array(message);
    Notifier.trigger(FrameEvent.TCP_MSG_INFO, { byteLength: bytes.length, receive: true });
    const { frames, broken } = splitFrames(bytes);
    const report = (reason: string, id: number | undefined, offset: number) => {
      const secret = broken || frames.some((frame) => SECRET_MESSAGE_IDS.has(-frame.id));
      const content = secret ? `${bytes.length} bytes` : toBase64(bytes);
      const where = id === undefined ? "" : `\n|protoId:${-id}|${offset}`;
      reportException(TAG, "unreadable message:", new Error(`${reason}${where}\n${content}`));
    };

    const messages: DecodedMessage[] = [];
    for (const { id, playerId: userId, body, end } of frames) {
      const info = ClientProtocolsProto[-id];
      if (!info) {
        Log.e("未知协议！", -id, `${body.length} bytes`);
        continue;
      }
      try {
        messages.push({ protoId: -id, className: info.className, userId, data: readResponse(info, body) });
      } catch (error) {
        report(error instanceof Error ? error.message : String(error), id, end);
        Notifier.trigger(FrameEvent.ANSWER_UNREADABLE, info.className as MessageName);
      }
    }
    if (broken) report("the length of a message is wrong", broken.id, broken.start);
    return messages;
  }
}

function toBase64(bytes: Uint8Array) {
  let text = "";
  for (const byte of bytes) text += String.fromCharCode(byte);
  return btoa(text);
}

const handle = new MessageHandle();

export { handle as ClientMessageHandle };

declare global {
  /**
   * Global, because the framework's socket sends its heartbeat through this object but can't import this
   * module.
   */
  var ClientMessageHandle: MessageHandle | undefined;
}
globalThis.ClientMessageHandle = handle;
