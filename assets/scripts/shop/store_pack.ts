import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { parseReward } from "#scripts/global/items/reward_entry";

/** A pack of gems or token coins, which can't be paid with token coins. */
export abstract class StorePack extends BaseComponent {
  @ncg("name:lab") nameLabel: Label;
  @ncg("amount:lab") amountLabel: Label;
  @ncg("bonus") bonus: Node;
  @ncg("bonus.count:lab") bonusCountLabel: Label;
  @ncg({ path: "buy:but", type: "Button" }) buyButton: Button;
  @ncg("buy:but.face.label:lab") priceLabel: Label;
  private product: Product | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.redraw, this);
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.redraw, this);
  }

  /** `index` is the position among the packs. Later packs are larger. */
  initUI(productId: string, index: number) {
    this.product = ShopData.getProductInfo(productId);
    this.showPicture(index);
    this.redraw();
  }

  @ccg("buy:but")
  onClickBuy() {
    if (this.product) core.SDK.createOrder(this.product);
  }

  protected abstract showPicture(index: number): void;
  protected abstract showBonus(productId: string): void;

  protected getPriceText(product: Product) {
    return ShopData.getProductShowPrice(product);
  }

  protected redraw() {
    const { product } = this;
    if (!product) return;
    this.nameLabel.text = product.displayName;
    this.amountLabel.text = `x${parseReward(product.content[0]).count}`;
    this.showBonus(product.productId);
    this.buyButton.interactable = ShopData.canBuyProduct(product.productId, true);
    this.priceLabel.text = this.buyButton.interactable ? this.getPriceText(product) : "i18n_988";
  }
}
