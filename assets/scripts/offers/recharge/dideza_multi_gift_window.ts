import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { showItems } from "#scripts/commons/goods/show_items";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { PopUp } from "#scripts/global/windows/pop_up";
import { DidezaMultiGift } from "./dideza_multi_gift";
import { getLimitText } from "./limit_text";

/** Sells the next pack to a player who has finished the first recharge. */
@component("dideza_multi_gift_window")
export class DidezaMultiGiftWindow extends PopUp {
  static readonly resPath = "prefab/hall/dideza_multi_gift/dideza_multi_gift_window";

  override displayType = DisplayType.MaskOpacity;

  @ncg("window.ribbon.title:lab") titleLabel: Label;
  @ncg("window.rebate.text:lab") rebateLabel: Label;
  @ncg("window.rewards") rewards: Node;
  @ncg("window.limit:lab") limitLabel: Label;
  @ncg("window.buy:but.face.label:lab") priceLabel: Label;
  private product: Product | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.refresh, this);
  }

  override onShow() {
    this.product = ShopData.getProductInfo(DidezaMultiGift.getCanBuyGift()[0] ?? "");
    if (!this.product) return this.close();
    const { productId, content, label, displayName } = this.product;
    DidezaMultiGift.expectPurchaseOf(productId);
    this.titleLabel.text = displayName;
    this.rebateLabel.text = label;
    showItems(this.rewards, content, { noDetail: true });
    this.refresh();
  }

  override onHideFinish() {
    RewardItemFactory.putFromParent(this.rewards);
  }

  @ccg("window.buy:but")
  onClickBuy() {
    if (this.product) GF.gamePay(this.product);
  }

  override onClickClose() {
    DidezaMultiGift.expectPurchaseOf("");
    this.close();
  }

  private refresh() {
    const { product } = this;
    if (!product) return;
    if (!ShopData.canBuyProduct(product.productId)) return this.close();
    this.priceLabel.text = ShopData.getProductShowPrice(product);
    this.limitLabel.text = getLimitText(product);
  }
}
