import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ClientMessageHandle, type DecodedMessage } from "./client_message_handle";
import type { RequestFields, ResponseFields } from "./message_fields";
import { toLoggable } from "./message_log";
import type { MessageInfo } from "./message_proto_info";

type ResponseCallback<Info extends MessageInfo> = (response: ResponseFields<Info>) => void;

/**
 * Sends messages and notifies callbacks of responses. Responses are only told apart by the name of the
 * message.
 */
export const messageManager = {
  /**
   * Sends a request. The callback receives the next message of this name, whether refused or not, even if it
   * responds to another request. Screens use `sendRequest` or `sendMessage` instead.
   */
  request<Info extends MessageInfo>(
    info: Info,
    fields: RequestFields<Info> | readonly unknown[] = {},
    callback?: ResponseCallback<NoInfer<Info>>,
    owner?: object,
  ) {
    if (typeof callback === "function") Notifier.listen(info.className, callback, owner, true);
    ClientMessageHandle.sendTcp(info, fields);
  },

  /** Registers a callback for every message of this name, including responses to requests from elsewhere. */
  listen<Info extends MessageInfo>(info: Info, callback: ResponseCallback<NoInfer<Info>>, owner?: object) {
    if (typeof callback === "function") Notifier.listen(info.className, callback, owner);
  },

  /** Listens to these messages on the game socket. */
  registerProtocols(protocols: Readonly<Record<string, MessageInfo>>) {
    for (const { protoId } of Object.values(protocols)) {
      core.TCP.regMsg(`tcp-${protoId}`, messageManager.onResponse, messageManager);
    }
  },

  /** Publishes a message. An error code is published first. */
  onResponse(message: DecodedMessage) {
    if (!message) {
      Log.e("[MessageManager]", `onResponse gameId error--${JSON.stringify(message)}`);
      return;
    }
    const { className, data } = message;
    if (DEBUG_MODEL) Log.d("[TCPClient]", `=> Receive Msg: ${className} =>`, toLoggable(data));
    if (data.Code) Notifier.trigger(GameEventType.MSG_CODE_ERROR, data.Code as number);
    Notifier.nextNoInfoLog = true;
    Notifier.trigger(className, data);
  },
};
