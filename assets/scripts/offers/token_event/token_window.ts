import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showItems } from "#scripts/commons/goods/show_items";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { ActivityTimeState } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { parseReward } from "#scripts/global/items/reward_entry";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import "#scripts/commons/shop/offer_switches";
import { TokenCell } from "./token_cell";
import { TokenData } from "./token_data";

/** `GlobalConfigData` row with the two packs, the smaller one first. */
const PACKS_ROW = 8000037;
/** Shop page with token coins. */
const TOKEN_COINS_PAGE = 1;
/** Shop page with daily deals. */
const DAILY_DEALS_PAGE = 3;
/** `actId` of the part of the celebration where items are exchanged. */
const EXCHANGE_ACT_ID = 15;
/** Code that `onJumpCheck` receives if the feature is open. */
const JUMP_ALLOWED = 0;
const FALL_SECONDS = 0.35;
const FALL_HEIGHT = 900;

const { TokenCoin } = Const.ITEMS;

const openShop = (pages: number) => Jump.to(JumpTarget.ShopView, { pages });

/** The tiers of the token-coin event, and two packs of coins for sale. */
@component("token_window")
export class TokenWindow extends Page {
  static readonly resPath = "prefab/hall/activity/token_preallocation/token_window";
  static override readonly values = ["cellPrefab"];

  @ncg("time.time:lab") time: Label;
  @ncg({ path: "progress", type: "ProgressBar" }) progress: ProgressBar;
  @ncg("progress.text:lab") progressText: Label;
  @ncg({ path: "grades", type: "Node" }) tierCells: Node;
  @ncg({ path: "packs.toggles", type: "ToggleContainer" }) toggles: ToggleContainer;
  @ncg("packs.rewards") packRewards: Node;
  @ncg("packs.amount:lab") packAmountLabel: Label;
  @ncg("packs.buy:but.face.label:lab") packPriceLabel: Label;
  @ncg("gift") giftOverlay: Node;
  @ncg({ path: "gift.chest", type: "Skeleton" }) chest: Skeleton;
  declare cellPrefab: Prefab;
  private packIds: string[] = [];
  /** Rewards of purchases that are shown when the chest has landed. */
  private pendingRewards: Purchase["rewards"][] = [];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
    // Redraw after a login: a chest's rewards may have arrived although the response was lost.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.showTiers, this);
  }

  override onShow() {
    this.packIds = ConfigLoad.GlobalConfigData.getString(PACKS_ROW).split(";").filter(Boolean);
    this.selectPack(0);
    this.showTiers();
    this.showProgress();
    this.setTimer(1, this.showTime);
    GALog.ga("c_open_view", { name: "token_preallocation" });
  }

  override onClose() {
    // Don't wait for the chest to land, because the player already owns its rewards.
    this.showPurchases();
  }

  override onHideFinish() {
    RewardItemFactory.putFromParent(this.packRewards);
  }

  // Packs

  @ccg([0, 1].map((pack) => ({ node: `packs.toggles.Toggle${pack + 1}`, customEventData: pack })))
  onClickPack(_touch: unknown, pack: number) {
    this.showPack(pack);
  }

  /** Doesn't offer to pay with token coins, unlike `GF.gamePay`, because the packs contain them. */
  @ccg("packs.buy:but")
  onClickBuy() {
    const product = this.findPack(this.toggles.index);
    if (product) core.SDK.createOrder(product);
  }

  // Navigation

  @ccg("top.help:but")
  onClickHelp() {
    openWindow("guild_help_window", { title: "i18n_15533", name: "DBProcess" });
  }

  @ccg("token:but")
  onClickToken() {
    if (!SystemInfo.showShop) return;
    this.close();
    openShop(TOKEN_COINS_PAGE);
    GALog.ga("c_click", { name: "jump_token_purchase" });
  }

  @ccg("celebration.enter:but")
  onClickCelebration() {
    this.close();
    const onJumpCheck = (code: number) => {
      if (code === JUMP_ALLOWED) GALog.ga("c_click", { name: "jump_nationalDay" });
      else openShop(DAILY_DEALS_PAGE);
    };
    Jump.to(JumpTarget.NationalDay, undefined, { onJumpCheck });
  }

  @ccg("celebration.exchange:but")
  onClickExchange() {
    const onJumpCheck = (code: number) => void (code === JUMP_ALLOWED && this.close());
    Jump.to(JumpTarget.NationalDay, { actId: EXCHANGE_ACT_ID }, { onJumpCheck });
  }

  private selectPack(pack: number) {
    this.toggles.index = pack;
    this.showPack(pack);
  }

  private showPack(pack: number) {
    const product = this.findPack(pack);
    if (!product) return;
    this.packPriceLabel.text = ShopData.getProductShowPrice(product);
    const [reward] = product.content;
    showItems(this.packRewards, reward, { showCount: false });
    this.packAmountLabel.text = `x${parseReward(reward).count}`;
  }

  private findPack(pack: number) {
    return ShopData.getProductInfo(this.packIds[pack] ?? "");
  }

  private showTiers() {
    this.tierCells.destroyAllChildren();
    for (const tier of TokenData.getTiers()) {
      const node = this.tierCells.addChild(GF.instantiate(this.cellPrefab));
      GF.addScriptComponent(node, TokenCell).init(tier.ID, TokenData.getTierState(tier));
    }
  }

  private showProgress() {
    const coins = TokenData.getDuringActTokenNum();
    const title = core.I18N.getCfgString("i18n_15535");
    this.progress.progress = coins / TokenData.getRewardNum();
    this.progressText.text = `${title}${coins.toFixed(2)}/${TokenData.getHighestGradeNum()}`;
  }

  private showTime() {
    const time = TokenData.getActTimeData()?.getTimeCmpInfo();
    if (time?.state !== ActivityTimeState.running) return closeEventWindows("token_window");
    this.time.text = `${core.I18N.getCfgString("i18n_12240")}${TimeUtils.getFormatTime(time.leftTime)}`;
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (itemId === TokenCoin) this.showProgress();
  }

  // Purchases

  private onPurchase(purchase: Purchase) {
    if (purchase.ProductId !== this.packIds.at(-1)) return;
    purchase.show = () => {
      this.pendingRewards.push(purchase.rewards);
      if (this.isShow) this.dropChest();
      else this.showPurchases();
    };
  }

  private dropChest() {
    this.giftOverlay.active = true;
    const { node } = this.chest;
    node.y = FALL_HEIGHT;
    tween(node).to(FALL_SECONDS, { y: 0 }, { easing: "quadIn" }).start();
    this.chest.play("diaoluo").onComplete = () => {
      this.chest.play("loop", { loop: true });
      this.showPurchases();
    };
  }

  private showPurchases() {
    const hideChest = () => {
      if (this.isAlive) this.giftOverlay.active = false;
    };
    for (const rewards of this.pendingRewards.splice(0))
      openWindow("reward_show_window", { rewards, callback: hideChest });
  }
}
