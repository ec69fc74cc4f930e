import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { TCPInterface } from "#scripts/client_core/network/frame_tcp";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import { type ClientRequest, readRequest, splitFrames } from "#scripts/protocol/frame_codec";
import { Message } from "#scripts/protocol/message";
import type { ResponseInput } from "#scripts/protocol/message_fields";
import { writeResponse } from "#server/write_response";

export const PLAYER = 4_300_000_001;

/** A game socket with the test on the other end. */
class ScriptedSocket extends TCPInterface {
  override connectStatus: number = this.CONNECT_STATUS_OK;
  sentMessages: Uint8Array[] = [];

  override sendMsg(bytes: Uint8Array) {
    if (this.isOpened()) this.sentMessages.push(bytes);
  }

  /** Returns the requests since the last call. */
  takeRequests() {
    return this.sentMessages.splice(0).flatMap((bytes) => {
      return splitFrames(bytes).frames.map((frame) => readRequest(frame) as ClientRequest);
    });
  }

  respond<Name extends MessageName>(name: Name, fields: ResponseInput<(typeof ClientProtocols)[Name]>) {
    for (const message of this.decodeMessage(writeResponse(name, fields, PLAYER).buffer)) {
      this.Notifier.nextNoInfoLog = true;
      this.Notifier.trigger(`tcp-${message.protoId}`, message);
    }
  }

  disconnect() {
    this.connectStatus = this.CONNECT_STATUS_FAIL;
    Notifier.trigger(FrameEvent.TCP_CLOSE);
  }

  open() {
    this.connectStatus = this.CONNECT_STATUS_OK;
    Notifier.trigger(FrameEvent.TCP_OPENED);
  }
}

export const socket = new ScriptedSocket();

UserInfo.playerId = PLAYER;
Message.onModuleInitEnd();
