import { ClientMessageHandle } from "./client_message_handle";
import { ClientProtocols, type MessageName } from "./client_protocols";
import type { RequestFields } from "./message_fields";

/**
 * Sends a message without waiting for a response. If there is one, `messageManager.listen` receives it. Use
 * `sendRequest` for anything that the player waits for.
 */
export function sendMessage<Name extends MessageName>(
  name: Name,
  fields: RequestFields<(typeof ClientProtocols)[Name]> = {},
) {
  ClientMessageHandle.sendTcp(ClientProtocols[name], fields);
}
