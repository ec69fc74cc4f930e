import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { findGift } from "#scripts/commons/shop/gifts";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import type { ConditionalGift } from "./daily_discount_cell";
import { DailyDiscountFixedItem } from "./daily_discount_fixed_Item";
import { FreeGift } from "./free_gift";
import { AccumulateStatus, GameDataWelfares } from "./gamedata_welfares";
import { WelfaresSubpage } from "./welfares_subpage";

/** The daily specials, and the bundle that includes them all. */
@component("daily_discount_view")
export class DailyDiscountView extends WelfaresSubpage {
  static readonly resPath = "prefab/hall/shop/welfares/daily_discount_view";

  @ncg("countdown.time:lab") countdown: Label;
  @ncg({ path: "free", comp: FreeGift, type: FreeGift }) freeGift: FreeGift;
  @ncg({ path: "bundle", comp: DailyDiscountFixedItem, type: DailyDiscountFixedItem })
  bundle: DailyDiscountFixedItem;
  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.WELFARE_UPDATE, this.onUpdate, this);
  }

  override onEnable() {
    super.onEnable();
    this.redraw();
    this.setTimer(1, this.showTime);
    Notifier.trigger(GameEventType.DAILY_BUY_SHOW, true);
  }

  override onDisable() {
    super.onDisable();
    this.unschedule(this.showTime);
    Notifier.trigger(GameEventType.DAILY_BUY_SHOW, false);
  }

  @ccg("help:but")
  onClickHelp() {
    GF.showTipWindow("i18n_281", "i18n_31210003");
  }

  private onUpdate() {
    if (this.node.activeInHierarchy) this.redraw();
  }

  private redraw() {
    this.freeGift.showGift(findGift("welfare"));
    this.bundle.redraw();
    this.list.createCellListByData(GameDataWelfares.getDailySpecials().map(toGift), true);
  }

  private showTime() {
    const secondsLeft = ServerTime.getDisSeconds(TimeUtils.getResetTimeStamp() / TIME_ONE_SEC);
    this.countdown.text = TimeUtils.getFormatTime(secondsLeft);
  }
}

function toGift(product: Product): ConditionalGift {
  const canBuy = ShopData.canBuyProduct(product.productId) && !GameDataWelfares.hasBundle();
  const { notCompelte, canTake, hasTaken } = AccumulateStatus;
  const ownedStatus = GameDataWelfares.canTakeDaily(product) ? canTake : hasTaken;
  return {
    title: product.displayName,
    note: product.rebate && `i18n_290 ${product.rebate}`,
    content: product.content,
    status: canBuy ? notCompelte : ownedStatus,
    goText: ShopData.getProductShowPrice(product),
    go: () => GF.gamePay(product),
    claim: () => void GameDataWelfares.takeDailyGifts([product]),
  };
}
