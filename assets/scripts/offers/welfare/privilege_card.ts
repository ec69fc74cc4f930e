import { clock } from "#engine/clock";
import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { claimCard } from "#scripts/commons/shop/claim";
import { GameDataPrivilegeCards, type PrivilegeCard } from "#scripts/commons/shop/gamedata_privilege_cards";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { PrivilegeCardStatus, PrivilegeCardType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { PrivilegeSubpage } from "./privilege_subpage";

/** Tab of a privilege card, which sells the card and then gives its daily rewards. */
@component("privilege_card")
export class PrivilegeCardPage extends PrivilegeSubpage {
  static readonly resPath = "prefab/hall/shop/welfares/privilege_card";

  @ncg("time:lab") time: Label;
  /** Time of the last accepted tap on the price, in milliseconds. */
  private lastBuyMs = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override initView(cfg?: PrivilegeCard) {
    if (cfg) this.privilegeCard.showCard(cfg);
    super.initView(cfg);
  }

  override updateView() {
    const { cfg } = this;
    if (!cfg) return;
    this.lastBuyMs = 0;
    this.curState = GameDataPrivilegeCards.getPrivilegeCardStatus(cfg.ID);
    const isForLife = cfg.type === PrivilegeCardType.LifeLong;
    this.discount.active = isForLife;
    this.time.text = isForLife ? "" : formatDaysLeft(cfg);
    const product = ShopData.getProductInfo(cfg.productId);
    this.showButtons(product && ShopData.getProductShowPrice(product));
  }

  @ccg("yellow:but")
  onClickClaim() {
    if (this.cfg && this.curState === PrivilegeCardStatus.canTake) void claimCard(this.cfg.type);
  }

  @ccg("green:but")
  onClickBuy() {
    const product = ShopData.getProductInfo(this.cfg?.productId ?? "");
    if (!product || this.curState !== PrivilegeCardStatus.canBuy) return;
    const now = clock.now();
    if (now - this.lastBuyMs < SystemInfo.privilegeCardBuyInterval) return;
    this.lastBuyMs = now;
    GF.gamePay(product, {});
  }

  private onPurchase({ ProductId }: Purchase) {
    if (ProductId !== this.cfg?.productId) return;
    this.lastBuyMs = 0;
    this.updateView();
  }
}

function formatDaysLeft({ ID }: PrivilegeCard) {
  const ownedCard = GameDataPrivilegeCards.getPrivilegeCardDataById(ID);
  if (!ownedCard || !GameDataPrivilegeCards.hasPrivilegeCard(ID)) return "";
  // Subtract 1, because no full day is left on the day before the card expires.
  const days = ServerTime.getDiffDays(new Timestamp(ownedCard.ExpirtionTime * 1000)) - 1;
  return `i18n_991(${Math.max(0, days)})`;
}
