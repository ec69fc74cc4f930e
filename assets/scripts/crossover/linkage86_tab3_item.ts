import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { formatLimit } from "#scripts/commons/goods/limit_text";
import { showItems } from "#scripts/commons/goods/show_items";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { HubOffer } from "./hub_offers";

/** An offer on the gift page. */
@component("linkage86_tab3_item")
export class Linkage86Tab3Item extends CommonTableCell {
  @ncg("title:lab") title: Label;
  @ncg("limt:lab") limit: Label;
  @ncg("item_table") rewards: Node;
  @ncg({ path: "buy", type: "Button" }) button: Button;
  @ncg("buy.face.money:lab") price: Label;
  private offer: HubOffer | undefined = undefined;

  override updateView(_index: number, offer: HubOffer) {
    const isSame = offer.content === this.offer?.content;
    this.offer = offer;
    const { title, claimedCount, maxCount, price, canTake } = offer;
    this.title.text = title;
    this.limit.text = formatLimit(maxCount - claimedCount, maxCount);
    this.price.text = price;
    this.button.interactable = canTake;
    if (isSame) return;
    showItems(this.rewards, offer.content, { scale: 0.76 });
  }

  @ccg("buy")
  onClickTake() {
    this.offer?.take();
  }
}
