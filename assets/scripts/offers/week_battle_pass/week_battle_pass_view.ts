import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { Const } from "#scripts/global/definitions/const2";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { CommonCountdown } from "#scripts/global/widgets/common_countdown";
import { WeekBattlePass } from "./week_battle_pass_manager";

/** The steps of the week pass, and the button that buys it. */
@component("week_battle_pass_view")
export class WeekBattlePassView extends BaseView {
  static readonly resPath = "prefab/hall/week_battle_pass/week_battle_pass_view";

  override autoRelease = false;

  @ncg("lock") lock: Node;
  @ncg("task_received_num:lab") score: Label;
  @ncg({ path: "refresh", comp: CommonCountdown, type: CommonCountdown }) refresh: CommonCountdown;
  @ncg("refresh.time:lab") time: Label;
  @ncg({ path: "buyPass:but", type: "Node" }) buyButton: Node;
  @ncg("buyPass:but.face.price:lab") price: Label;
  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.WEEK_BATTLE_PASS_UPDATE, this.onUpdate, this);
    Notifier.listen(GameEventType.WEEK_BATTLE_PASS_UPDATE_TIME, this.startCountdown, this);
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override onEnable() {
    super.onEnable();
    this.redraw();
    this.startCountdown();
  }

  @ccg("buyPass:but")
  onClickBuy() {
    const { productId = "" } = WeekBattlePass.productInfo ?? {};
    const product = ShopData.canBuyProduct(productId) && ShopData.getProductInfo(productId);
    if (product) GF.gamePay(product);
  }

  /** A new week changes many claims at once, each with its own event, so redraw only once. */
  private onUpdate() {
    if (this.node.activeInHierarchy) this.scheduleOnce(this.redraw);
  }

  private redraw() {
    const product = WeekBattlePass.productInfo;
    const isLocked = !WeekBattlePass.isBuyAdvance();
    this.lock.active = isLocked;
    this.buyButton.active = isLocked;
    if (product) this.price.text = ShopData.getProductShowPrice(product);
    this.score.text = `${core.I18N.getCfgString("i18n_9000237")}${WeekBattlePass.score}`;
    this.list.createCellListByData(WeekBattlePass.getList(), true);
    this.list.scrollToIndexItem(getStartIndex(), -this.list.node.height / 2);
  }

  private startCountdown() {
    this.refresh.init(Math.floor(Number(WeekBattlePass.refresTime)), (secondsLeft) => {
      this.time.text = TimeUtils.getFormatTime5(Math.max(0, secondsLeft));
    });
  }

  private onPurchase({ ProductId }: Purchase) {
    if (ProductId !== WeekBattlePass.productInfo?.productId) return;
    GF.showTip("i18n_836");
    AudioHelper.playEffect(Const.Music.Complete);
  }
}

/** Index of the first step with a claimable reward, or else of the next one to reach. */
function getStartIndex() {
  const steps = WeekBattlePass.getList();
  const waiting = steps.findIndex(({ ID }) => WeekBattlePass.hasClaimable(ID));
  if (waiting >= 0) return waiting;
  const next = steps.findIndex(({ ID }) => WeekBattlePass.getFreeRewardStatus(ID) === RewardStatus.UnDone);
  return next >= 0 ? next : steps.length - 1;
}
