import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ProductCard } from "#scripts/commons/shop/product_card";
import { ShopCycleType, ShopData } from "#scripts/commons/shop/shop_data";

/**
 * Functions that return when a product can be bought again, in seconds, by the cycle of its limit. Products
 * with any other cycle can't be bought again.
 */
const getRenewalTimeByCycle: Partial<Record<string, () => number>> = {
  [ShopCycleType.perday]: () => TimeUtils.getResetTimeStamp() / TIME_ONE_SEC,
  [ShopCycleType.perweek]: () => TimeUtils.getWeekResetTimeStamp() / TIME_ONE_SEC,
  [ShopCycleType.permonth]: () => ServerTime.getNextMountFirstDay().sec,
};

/** A ticket pack, with the time until it can be bought again. */
@component("draw_role_legend_shop_cell")
export class DrawRoleLegendShopCell extends ProductCard {
  @ncg("time:lab") timeLabel: Label;
  private renewalTime = 0;

  override onLoad() {
    super.onLoad();
    this.schedule(this.showTime, 1);
  }

  updateView(_index: number, productId: string) {
    const product = ShopData.getProductInfo(productId);
    this.initParse();
    this.renewalTime = getRenewalTimeByCycle[product?.cycle_typeId ?? ""]?.() ?? 0;
    this.showProduct(product);
    this.showTime();
  }

  protected override showLimit(boughtCount: number, maxCount: number) {
    this.limitLabel.text = maxCount < 0 ? "i18n_766" : `i18n_767(${boughtCount},${maxCount})`;
  }

  private showTime() {
    const secondsLeft = this.renewalTime - ServerTime.getServerTime();
    this.timeLabel.text = secondsLeft > 0 ? `i18n_13461 ${TimeUtils.getFormatTime5(secondsLeft)}` : "";
  }
}
