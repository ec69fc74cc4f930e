import { core } from "#scripts/client_core/core_module";
import { type EventName, regEvent } from "#scripts/client_core/event";
import { Notifier, NotifierCenter } from "#scripts/client_core/notifier";
import type { DecodedMessage } from "#scripts/protocol/client_message_handle";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import { type ClientRequest, readRequest, splitFrames, writeAnswer } from "#scripts/protocol/frame_codec";
import { Message } from "#scripts/protocol/message";
import type { AnswerFields } from "#scripts/protocol/message_fields";
import { Events } from "#scripts/protocol/neighbours";

/** The names that the real socket and the game's event list declare. */
@regEvent("scripted socket")
class Names {
  TCP_SEND: EventName;
  TCP_OPENED: EventName;
  TCP_CLOSE: EventName;
  TCP_ERROR: EventName;
  MSG_CODE_ERROR: EventName;
}
void Names;

export const PLAYER = 4_300_000_001;

/** Stands in for the game socket: what the server says is written by the test. */
export const socket = {
  CONNECT_STATUS_OK: 1,
  connectStatus: 1,
  decodeMessage: (_bytes: Uint8Array): DecodedMessage[] => [],
  bus: new NotifierCenter("socket"),
  sent: [] as Uint8Array[],

  sendMsg(bytes: Uint8Array) {
    if (this.connectStatus === 1) this.sent.push(bytes);
  },
  regMsg(event: string, handler: (message: DecodedMessage) => void, owner: object) {
    this.bus.listen(event, handler, owner);
  },

  /** The requests since the last call. */
  requests(): ClientRequest[] {
    return this.sent.splice(0).flatMap((bytes) => {
      return splitFrames(bytes).frames.map((frame) => readRequest(frame) as ClientRequest);
    });
  },
  answer<Name extends MessageName>(name: Name, fields: AnswerFields<(typeof ClientProtocols)[Name]>) {
    this.receive(writeAnswer(name, fields, PLAYER));
  },
  receive(...frames: Uint8Array[]) {
    for (const message of this.decodeMessage(join(...frames))) {
      this.bus.trigger(`tcp-${message.protoId}`, message);
    }
  },
  close() {
    this.connectStatus = 0;
    Notifier.trigger(Events.TCP_CLOSE);
  },
  open() {
    this.connectStatus = 1;
    Notifier.trigger(Events.TCP_OPENED);
  },
};

export function join(...parts: Uint8Array[]) {
  return new Uint8Array(parts.flatMap((part) => [...part]));
}

export const user = { playerId: PLAYER as number | undefined };

core.setModule("TCP", socket);
core.setModule("UserInfo", user);
Message.onModuleInitEnd();
