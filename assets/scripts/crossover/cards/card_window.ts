import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { CardTables } from "./card_tables";
import { LinkageCardCellItem } from "./linkage_card_cell_item";

/** Base of the windows that show a single large card. */
export abstract class CardWindow extends BaseWindow {
  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({
    path: "windowNode.sharebount.linkage_card_cell_item",
    comp: LinkageCardCellItem,
    type: LinkageCardCellItem,
  })
  cardItem: LinkageCardCellItem;

  /** Shows a card and returns it; undefined if there is no such card. */
  protected showCard(cardId: number) {
    const row = CardTables.getCardConfigById(cardId);
    const card = row && CardTables.getShownCard(row);
    if (card) this.cardItem.initData(card);
    return card;
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }
}
