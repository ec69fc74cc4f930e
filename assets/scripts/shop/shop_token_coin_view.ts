import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { Const } from "#scripts/global/definitions/const2";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { FlyAnimType } from "#scripts/global/widgets/fly_anim";
import { openWindow } from "#scripts/global/windows/open_window";
import { type Cell, CellPage } from "./cell_page";

/** Product whose purchase is celebrated with flying coins. */
const WEEKLY_PACK_ID = "H5_P20551_DB1998";
const FLYING_COIN_COUNT = 60;

/** Token coins and gems for sale, and the progress that they bring toward the next VIP level. */
@component("shop_token_coin_view")
export class ShopTokenView extends CellPage {
  static readonly resPath = "prefab/hall/shop/token_coin/shop_token_coin_view";

  @ncg("banner.vip.icon:spr") icon: Sprite;
  @ncg("banner.vip.level:lab") levelLabel: Label;
  @ncg({ path: "banner.vip.exp", type: "ProgressBar" }) progress: ProgressBar;
  @ncg("banner.vip.exp.text:lab") expLabel: Label;
  @ncg("banner.vip.daily:but.redpoint") dailyBadge: Node;
  @ncg("banner.vip.daily:but.done") dailyDoneMark: Node;
  @ncg("banner.vip.left:lab") remainingLabel: Label;
  @ncg("banner.vip.add:but.redpoint") addBadge: Node;

  override onLoad() {
    super.onLoad();
    showBadge(this.addBadge, RedDotKey.Vip);
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override onEnable() {
    super.onEnable();
    this.updateVip();
    this.schedule(this.updateVip, 1);
  }

  override onDisable() {
    super.onDisable();
    this.unschedule(this.updateVip);
  }

  @ccg("banner.vip.daily:but")
  onClickDaily() {
    const vipData = getFeature("VipData");
    if (vipData.canGetDailyExp()) vipData.getDailyExp();
    else GF.showTip(`i18n_13188(${vipData.getNextDayLoginExp()})`);
  }

  @ccg("banner.vip.add:but")
  onClickAdd() {
    openWindow("shop_vip_window");
  }

  protected override getCells(): Cell[] {
    return [
      ["shop_token_coin_title"],
      ["shop_token_coin_cells", ShopData.getTokenShops()],
      ["shop_diamond_title"],
      ["shop_diamond_cells", ShopData.getDiamondShops()],
    ];
  }

  private updateVip() {
    const vipData = getFeature("VipData");
    const level = vipData.getCurVipLevel();
    const exp = vipData.getCurExp();
    const neededExp = vipData.getExpByLevel(level);
    const isHighest = level >= vipData.getMaxLevel();
    GF.setTexture(this.icon, vipData.getVipIcon(level));
    this.levelLabel.text = `i18n_13081(${level})`;
    this.progress.progress = isHighest ? 1 : exp / neededExp;
    this.expLabel.text = `${exp}/${isHighest ? "MAX" : neededExp}`;
    const canClaim = vipData.canGetDailyExp();
    this.dailyBadge.active = canClaim;
    this.dailyDoneMark.active = !canClaim;
    const end = TimeUtils.getResetTimeStamp() / TIME_ONE_SEC;
    this.remainingLabel.text = canClaim ? "" : TimeUtils.getFormatTime(ServerTime.getDisSeconds(end));
  }

  private onPurchase({ ProductId }: Purchase) {
    if (ProductId !== WEEKLY_PACK_ID || !this.node.activeInHierarchy) return;
    Notifier.trigger(GameEventType.FlyItem, {
      flyType: FlyAnimType.Concrete,
      itemId: Const.ITEMS.TokenCoin,
      itemNum: FLYING_COIN_COUNT,
      startWorldPosOrNode: this.node,
      scale: 1.5,
    });
  }
}
