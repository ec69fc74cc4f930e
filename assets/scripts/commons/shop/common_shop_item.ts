import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { formatLimit } from "#scripts/commons/goods/limit_text";
import { showItems } from "#scripts/commons/goods/show_items";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { type Product, ShopData } from "./shop_data";

/** A pack in the shop of an event. */
@component("common_shop_item")
export class CommonShopItem extends CommonTableCell {
  @ncg("name:lab") nameLabel: Label;
  @ncg("limit:lab") limitLabel: Label;
  @ncg("rewards") rewards: Node;
  @ncg("buy:but") buyButton: Button;
  @ncg("buy:but.face.label:lab") priceLabel: Label;
  private product: Product | undefined = undefined;

  override updateView(_index: number, productId: string) {
    const product = ShopData.getProductInfo(productId);
    if (!product) return;
    if (product !== this.product) showItems(this.rewards, product.content, { scale: 0.8 });
    this.product = product;
    this.nameLabel.text = product.displayName;
    this.showState(product);
  }

  @ccg("buy:but")
  onClickBuy() {
    if (this.product && ShopData.canBuyProduct(this.product.productId)) GF.gamePay(this.product);
  }

  private showState(product: Product) {
    const { productId } = product;
    const maxCount = ShopData.getProductMaxBuy(productId);
    this.limitLabel.text = formatLimit(maxCount - ShopData.getProductBuyCount(productId), maxCount);
    this.buyButton.interactable = ShopData.canBuyProduct(productId);
    this.priceLabel.text = this.buyButton.interactable ? ShopData.getProductShowPrice(product) : "i18n_988";
  }
}
