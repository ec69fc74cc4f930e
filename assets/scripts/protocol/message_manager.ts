import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ClientMessageHandle, type DecodedMessage } from "./client_message_handle";
import type { AnswerFields, RequestFields } from "./message_fields";
import { forLog } from "./message_log";
import type { MessageInfo } from "./message_proto_info";

type OnAnswer<Info extends MessageInfo> = (answer: AnswerFields<Info>) => void;

/** Sends messages and tells who waits for them. Answers are told apart by the message's name only. */
export const messageManager = {
  /**
   * Sends a request. The callback gets the next message of that name, refused or not, even when somebody
   * else has asked for it; requests made for a player's tap go through `ask`.
   */
  request<Info extends MessageInfo>(
    info: Info,
    fields: RequestFields<Info> | readonly unknown[] = {},
    callback?: OnAnswer<NoInfer<Info>>,
    owner?: object,
  ) {
    if (typeof callback === "function") Notifier.listen(info.className, callback, owner, true);
    ClientMessageHandle.sendTcp(info, fields);
  },

  /** The callback gets every message of that name, whoever asked for it. */
  listen<Info extends MessageInfo>(info: Info, callback: OnAnswer<NoInfer<Info>>, owner?: object) {
    if (typeof callback === "function") Notifier.listen(info.className, callback, owner);
  },

  /** Follows these messages on the game socket. */
  registerProtocols(protocols: Readonly<Record<string, MessageInfo>>) {
    for (const { protoId } of Object.values(protocols)) {
      core.TCP.regMsg(`tcp-${protoId}`, messageManager.onResponse, messageManager);
    }
  },

  /** Publishes a message; an error code goes ahead of it. */
  onResponse(message: DecodedMessage) {
    if (!message) {
      Log.e("[MessageManager]", `onResponse gameId error--${JSON.stringify(message)}`);
      return;
    }
    const { className, data } = message;
    if (DEBUG_MODEL) Log.d("[TCPClient]", `=> Receive Msg: ${className} =>`, forLog(data));
    if (data.Code) Notifier.trigger(GameEventType.MSG_CODE_ERROR, data.Code);
    Notifier.nextNoInfoLog = true;
    Notifier.trigger(className, data);
  },
};
