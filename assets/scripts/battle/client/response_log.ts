import { BaseLog } from "#scripts/protocol/base_log";
import { ClientProtocolsProto } from "#scripts/protocol/client_protocols";
import { readResponse } from "#scripts/protocol/frame_codec";
import { toLoggable } from "#scripts/protocol/message_log";
import { unpack } from "#scripts/protocol/message_pack";
import { ClientBase } from "./client_base";

/** Logs a response with the names of its fields, leaving out secrets. */
export function logResponse(clientId: number, messageId: number, body: Uint8Array, remark = ">>>") {
  const info = ClientProtocolsProto[Math.abs(messageId)];
  if (!ClientBase._clients[clientId]) BaseLog.w(info?.className, remark, "no client", clientId);
  else if (info?.response) BaseLog.i(info.className, remark, clientId, toLoggable(readResponse(info, body)));
  else BaseLog.i(messageId, remark, clientId, toLoggable([unpack(body)].flat()));
}

/** Logs whether a request succeeded. */
export function logOutcome(requestName: string, clientId: number, isDone: boolean, code: unknown) {
  if (isDone) BaseLog.i(requestName, "success", clientId);
  else BaseLog.w(requestName, "failed", clientId, code);
}
