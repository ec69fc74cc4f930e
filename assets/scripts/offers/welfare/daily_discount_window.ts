import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showItems } from "#scripts/commons/goods/show_items";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseReward } from "#scripts/global/items/reward_entry";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataWelfares } from "./gamedata_welfares";

const REWARD_SCALE = 0.8;

/** Sells all daily specials of a week in one purchase. The page behind the window shows the result. */
@component("daily_discount_window")
export class DailyDiscountWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/welfares/daily_discount_window";

  override mask = BACKDROP_OPACITY;

  @ncg("window.rewards") rewards: Node;
  @ncg("window.former.price:lab") formerPriceLabel: Label;
  @ncg("window.buy:but.face.label:lab") price: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override onShow() {
    const { list, fix } = GameDataWelfares.getCfgs();
    if (!fix) return this.close();
    this.formerPriceLabel.text = ShopData.getProductsShowPrice(list);
    this.price.text = ShopData.getProductShowPrice(fix);
    showItems(this.rewards, sumDailyRewards(), { scale: REWARD_SCALE });
  }

  override onHideFinish() {
    RewardItemFactory.putFromParent(this.rewards);
  }

  @ccg("window.buy:but")
  onClickBuy() {
    const { fix } = GameDataWelfares.getCfgs();
    if (fix && GameDataWelfares.isBuyAllDaily()) GF.gamePay(fix);
  }

  private onPurchase({ ProductId }: Purchase) {
    if (ProductId === GameDataWelfares.getBundle()?.productId) this.close();
  }
}

/** Total rewards of all specials in one day, by item. */
function sumDailyRewards() {
  const counts = new Map<number | string, number>();
  for (const entry of GameDataWelfares.getDailySpecials().flatMap(({ content }) => content)) {
    const { item, count = 0 } = parseReward(entry);
    counts.set(item, (counts.get(item) ?? 0) + count);
  }
  return [...counts].map(([item, count]) => ({ item, count }));
}
