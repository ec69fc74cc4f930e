import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ServerTime } from "#scripts/client_core/time/server_time";
import {
  TIME_ONE_DAY_SEC,
  TIME_ONE_HOUR_SEC,
  TIME_ONE_MIN_SEC,
  TIME_ONE_SEC,
} from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ShopDayItemBase } from "./shop_day_item_base";

/** The heading of the packs with token coins. */
@component("shop_token_coin_title")
export class ShopTokenTitle extends ShopDayItemBase {
  override numH = 120;
}

@component("shop_diamond_title")
export class ShopDiamondTitle extends ShopDayItemBase {
  override numH = 120;
}

/** The heading of the daily packs, with the time until the next ones. */
@component("shop_day_title")
export class ShopDayTitle extends ShopDayItemBase {
  override numH = 200;
  @ncg("left.time:lab") timeLabel: Label;

  override initData() {
    this.tick();
    this.schedule(this.tick, 1);
  }

  protected formatTimeLeft(seconds: number) {
    const minutes = Math.floor(seconds / TIME_ONE_MIN_SEC);
    const hours = Math.floor(seconds / TIME_ONE_HOUR_SEC);
    if (hours > 0) return `i18n_734(${hours}) i18n_735(${minutes % 60})`;
    return `i18n_735(${minutes}) i18n_746(${seconds % TIME_ONE_MIN_SEC})`;
  }

  protected getEnd() {
    return TimeUtils.getResetTimeStamp() / TIME_ONE_SEC;
  }

  private tick() {
    this.timeLabel.text = this.formatTimeLeft(ServerTime.getDisSeconds(this.getEnd()));
  }
}

/** The heading of the weekly packs, with the time until the next ones. */
@component("shop_week_title")
export class ShopWeekTitle extends ShopDayTitle {
  protected override formatTimeLeft(seconds: number) {
    return seconds < TIME_ONE_DAY_SEC ? super.formatTimeLeft(seconds) : TimeUtils.getFormatTime4(seconds);
  }

  protected override getEnd() {
    return TimeUtils.getWeekResetTimeStamp() / TIME_ONE_SEC;
  }
}
