import { bus } from "#scripts/client_core/modules/business";
import { sendMessage } from "#scripts/protocol/send_message";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** The mine's requests to the server. Screens that show the responses listen for them. */
export const MineMessage = {
  /** Uses a tool on a block. */
  reqOpen: (y: number, x: number, itemId: number) =>
    sendRequest("MineDig", { Deep: y, X: x, ItemType: itemId }),

  /** Picks up an uncovered reward. A second tap doesn't send the request again. */
  reqGetItem: (y: number, x: number) => sendRequestOnce("MineGetItem", { Deep: y, X: x }),

  /** Moves the pickaxes that were added in the meantime into the bag. */
  reqCheckTiegao() {
    sendMessage("MineCheckTieGao");
  },
};

bus.setModule("MineMessage", MineMessage);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    MineMessage: typeof MineMessage;
  }
}
