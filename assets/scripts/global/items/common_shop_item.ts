import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { neighbour } from "#scripts/client_core/modules/business";
import { GF } from "#scripts/global/facts/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { RewardItemFactory } from "./reward_item_factory";
import type { ProductRow } from "./shop_data";

/** A pack in the shop of an event. */
@component("common_shop_item")
export class CommonShopItem extends CommonTableCell {
  @ncg("name:lab") nameLabel: Label;
  @ncg("limit:lab") limit: Label;
  @ncg("rewards") rewards: Node;
  @ncg("buy:but") buyButton: Button;
  @ncg("buy:but.face.label:lab") price: Label;
  private product: ProductRow | undefined = undefined;

  override updateView(_index: number, productId: string) {
    const product = neighbour("ShopData").getProductInfo(productId);
    if (!product) return;
    if (product !== this.product) this.showRewards(product.content);
    this.product = product;
    this.nameLabel.text = product.displayName;
    this.showState(product);
  }

  @ccg("buy:but")
  onClickBuy() {
    if (this.product && neighbour("ShopData").canBuyProduct(this.product.productId)) GF.gamePay(this.product);
  }

  private showRewards(content: string[]) {
    RewardItemFactory.putFromParent(this.rewards);
    RewardItemFactory.createItems(content, { parent: this.rewards, scale: 0.8 });
  }

  private showState(product: ProductRow) {
    const { productId } = product;
    const most = neighbour("ShopData").getProductMaxBuy(productId);
    const left = Math.max(0, most - neighbour("ShopData").getProductBuyCount(productId));
    this.limit.text = most < 0 ? "i18n_766" : `i18n_644 ${left}/${most}`;
    this.buyButton.interactable = neighbour("ShopData").canBuyProduct(productId);
    this.price.text = this.buyButton.interactable
      ? neighbour("ShopData").getProductShowPrice(product)
      : "i18n_988";
  }
}
