import { core } from "#scripts/client_core/modules/core_module";
import { GameModuleCreate } from "#scripts/client_core/modules/game_manager";
import { ClientMessageHandle } from "./client_message_handle";
import { ClientProtocols } from "./client_protocols";
import { messageManager } from "./message_manager";
import { watchConnection } from "./send_request";

/** Registers the protocols, and connects them to the game socket at the end of the boot. */
class MessageClass extends GameModuleCreate("Message") {
  Protocols = ClientProtocols;
  Manager = messageManager;
  Handle = ClientMessageHandle;

  registerProtocols = messageManager.registerProtocols;
  listen = messageManager.listen;
  request = messageManager.request;

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    core.TCP.decodeMessage = (bytes) => ClientMessageHandle.handleMessage(bytes);
    this.registerProtocols(this.Protocols);
    ClientMessageHandle.listenToResponses();
    watchConnection();
  }
}

export const Message = MessageClass.initInstance(MessageClass);

declare module "#scripts/client_core/modules/game_manager" {
  interface GameModules {
    Message: MessageClass;
  }
}
