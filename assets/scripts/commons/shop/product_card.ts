import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { formatLimit } from "#scripts/commons/goods/limit_text";
import { showItems } from "#scripts/commons/goods/show_items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { type Product, ShopData } from "./shop_data";

/** Scale of the rewards, so that four of them fit side by side on the smallest card. */
const REWARD_SCALE = 0.68;

/** A product: its contents, how often it can be bought, and the buy button. */
@component("product_card")
export class ProductCard extends BaseComponent {
  @ncg("name:lab") nameLabel: Label;
  @ncg("limit:lab") limitLabel: Label;
  @ncg("rewards") rewards: Node;
  @ncg("tag") tag: Node;
  @ncg("tag.text:lab") tagText: Label;
  @ncg({ path: "buy:but", type: "Button" }) buyButton: Button;
  @ncg("buy:but.face.label:lab") priceLabel: Label;
  protected product: Product | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.redraw, this);
  }

  showProduct(product: Product | undefined) {
    if (!product) return;
    const isNew = product.productId !== this.product?.productId;
    this.product = product;
    if (isNew) this.showOffer(product);
    this.redraw();
  }

  @ccg("buy:but")
  onClickBuy() {
    const { product } = this;
    if (product && ShopData.canBuyProduct(product.productId, true)) GF.gamePay(product);
  }

  /** Shows the parts of the card that a purchase doesn't change. */
  protected showOffer({ displayName, content, label, rebate }: OfferDisplay) {
    this.nameLabel.text = displayName;
    this.tag.active = Boolean(label || rebate);
    this.tagText.text = [label, rebate].filter(Boolean).join(" ");
    showItems(this.rewards, content, { scale: REWARD_SCALE });
  }

  protected showLimit(boughtCount: number, maxCount: number) {
    this.limitLabel.text = formatLimit(maxCount - boughtCount, maxCount);
  }

  protected redraw() {
    const { product } = this;
    if (!product) return;
    this.showLimit(ShopData.getProductBuyCount(product.productId), product.cycle_count);
    // Don't check the product's display rule again, because the product is already on display.
    const canBuy = ShopData.canBuyProduct(product.productId, true);
    this.buyButton.interactable = canBuy;
    this.priceLabel.text = canBuy ? ShopData.getProductShowPrice(product) : "i18n_988";
  }
}

export type OfferDisplay = Pick<Product, "displayName" | "content" | "label" | "rebate">;
