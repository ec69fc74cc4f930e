import { bus } from "#scripts/client_core/modules/business";
import { ask } from "#scripts/protocol/ask";
import { askOnce } from "#scripts/protocol/ask_once";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";

/** What the mine asks of the server. Who shows the answers listens to them. */
export const MineMessage = {
  /** Puts a tool on a block. */
  reqOpen: (y: number, x: number, itemId: number) => ask("MineDig", { Deep: y, X: x, ItemType: itemId }),

  /** Picks up what lies in the open. A second tap on it asks for nothing. */
  reqGetItem: (y: number, x: number) => askOnce("MineGetItem", { Deep: y, X: x }),

  /** Moves the pickaxes that have come meanwhile into the bag. */
  reqCheckTiegao() {
    messageManager.request(ClientProtocols.MineCheckTieGao);
  },
};

bus.setModule("MineMessage", MineMessage);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    MineMessage: typeof MineMessage;
  }
}
