import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showItems } from "#scripts/commons/goods/show_items";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { PopUp } from "#scripts/global/windows/pop_up";
import { FundManager } from "./gamedata_fund";

/** Scale of the rewards, so that five fit side by side. */
const REWARD_SCALE = 0.85;

/** Sells the pass for the chapter of the Gloop Guide that is shown on the page behind the window. */
@component("fund_pass_window")
export class FundPassWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/welfares/fund_pass_window";

  override mask = BACKDROP_OPACITY;

  @ncg("window.ribbon.title:lab") nameLabel: Label;
  @ncg("window.rate.text:lab") rateLabel: Label;
  @ncg("window.rewards") rewards: Node;
  @ncg("window.buy:but.face.label:lab") priceLabel: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FUND_PASS_BUY, this.closeIfBought, this);
  }

  override onShow() {
    const { product } = this;
    if (!product) return this.close();
    this.nameLabel.text = product.displayName;
    this.rateLabel.text = `i18n_290 ${product.rebate}`;
    this.priceLabel.text = ShopData.getProductShowPrice(product);
    const items = [...FundManager.getAllSeniorItem()].map(([item, count]) => ({ item, count }));
    showItems(this.rewards, items, { scale: REWARD_SCALE });
  }

  override onHideFinish() {
    RewardItemFactory.putFromParent(this.rewards);
  }

  @ccg("window.buy:but")
  onClickBuy() {
    if (this.product) GF.gamePay(this.product);
  }

  private get product() {
    return ShopData.getProductInfo(FundManager.getChapterPassId());
  }

  private closeIfBought() {
    if (FundManager.bChapterByPass()) this.close();
  }
}
