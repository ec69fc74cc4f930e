import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { getClaimCount } from "#scripts/commons/shop/gifts";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { Const } from "#scripts/global/definitions/const2";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { ClaimRewardSingleItem } from "#scripts/global/items/claim_reward_single_item";
import { parseReward } from "#scripts/global/items/reward_entry";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { TenThousandDraw, TenThousandDrawFreeItems } from "./ten_thousand_draw_manager";

/**
 * Movement of the street that is shown when nothing is left to buy. `from` and `to` are the positions between
 * which its image repeats, `speed` is in units per second.
 */
const STREET_MOTION = { from: -374, to: 3262, speed: 100 };
const BOUNCE_HEIGHT = 2;
const HOP_SECONDS = 0.08;
const BUNDLES_PAGE = 2;

interface ProductPeriod {
  storeID: number | string;
  end: number;
}

/** The products of the current three days, and today's gift. */
@component("ten_thousand_draw_shop_view")
export class TenThousandDrawShopView extends BaseView {
  static readonly resPath = "prefab/ten_thousand_draw/ten_thousand_draw_shop_view";

  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "free.item", type: "claim_reward_single_item" }) free: ClaimRewardSingleItem;
  @ncg("free") freeNode: Node;
  @ncg("time.time:lab") time: Label;
  @ncg("time.tip:lab") tip: Label;
  @ncg("empty") empty: Node;
  @ncg("empty.street.strip") street: Node;
  @ncg("empty.street.car") car: Node;
  private period: ProductPeriod | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.onChange, this);
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.onChange, this);
    this.tip.text = "i18n_8000425";
    this.updatePeriod();
    this.setTimer(1, this.showTime);
  }

  override update(seconds: number) {
    if (!this.empty.active) return;
    this.street.x += STREET_MOTION.speed * seconds;
    if (this.street.x > STREET_MOTION.to) this.street.x = STREET_MOTION.from;
  }

  @ccg("shop:but")
  onClickShop() {
    ViewFactory.closeWindow("ten_thousand_draw_window");
    const opening = { checkIndex: true, jumpData: { pages: BUNDLES_PAGE } };
    Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.SHOP, opening);
  }

  private onChange() {
    if (!this.node.activeInHierarchy) return;
    this.showFreeItem();
    this.showProducts(true);
  }

  private updatePeriod() {
    this.period = findCurrentProducts();
    this.showFreeItem();
    this.showProducts();
  }

  private showFreeItem() {
    const offer = GameDataExchange.getExchangeConfig(TenThousandDrawFreeItems.FreeItem);
    this.freeNode.active = offer !== undefined;
    if (!offer) return;
    const isTaken = () => getClaimCount(offer.ID) > 0;
    this.free.init({
      data: offer,
      reward: parseReward(offer.content[0]),
      statusHandle: () => (isTaken() ? RewardStatus.HasRecevie : RewardStatus.CanRecevie),
      claimHandle: ({ ID }) => GameDataExchange.exchangeIem(ID),
    });
  }

  private showProducts(keepsScrollPosition = false) {
    const ids = this.period ? ShopData.getCanBuyShopsByStoreId(this.period.storeID) : [];
    const products = ids.flatMap((id) => ShopData.getProductInfo(id) ?? []);
    const sorted = products.sort((a, b) => Number(isSoldOut(a)) - Number(isSoldOut(b)));
    this.list.createCellListByData(sorted, keepsScrollPosition);
    this.showEmpty(sorted.length === 0);
  }

  private showEmpty(isEmpty: boolean) {
    if (isEmpty === this.empty.active) return;
    this.empty.active = isEmpty;
    tweens.stopTarget(this.car);
    if (!isEmpty) return;
    this.street.x = STREET_MOTION.from;
    const ground = this.car.y;
    const hop = [ground - BOUNCE_HEIGHT, ground, ground + BOUNCE_HEIGHT, ground];
    const ride = hop.reduce(
      (all, y) => all.to(HOP_SECONDS, { y }, { easing: "elasticOut" }),
      tween(this.car),
    );
    tween(this.car).forever(ride).start();
  }

  private showTime() {
    const { activityEndTime } = TenThousandDraw;
    const now = ServerTime.getServerTime();
    const secondsLeft = Math.min(this.period?.end ?? activityEndTime, activityEndTime) - now;
    this.time.text = TimeUtils.getFormatTime5(Math.max(0, secondsLeft));
    if (secondsLeft > 0) return;
    if (activityEndTime > now) this.updatePeriod();
    else closeEventWindows("ten_thousand_draw_window");
  }
}

/** A product without a limit is never sold out. */
const isSoldOut = ({ productId, cycle_count }: Product) =>
  cycle_count >= 0 && ShopData.getProductBuyCount(productId) >= (cycle_count || 1);

/**
 * Returns the store with the current products, and when they are replaced, in seconds. Undefined if no
 * products are for sale now.
 */
function findCurrentProducts(): ProductPeriod | undefined {
  const { activityStartTime, Draw10000TimeData } = TenThousandDraw;
  const now = ServerTime.getServerTime();
  const row = Draw10000TimeData.getArray().find(
    ({ BeginTime, EndTime }) =>
      activityStartTime + 60 * BeginTime <= now && now < activityStartTime + 60 * EndTime,
  );
  return row && { storeID: row.storeID, end: activityStartTime + 60 * row.EndTime };
}
