import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { TICKETS_PER_WING_DRAW } from "#scripts/game_data/rules/draw_rules";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { withOutline } from "#scripts/global/definitions/with_outline";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import { holdPopupsDuring } from "#scripts/global/windows/popup_queue";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import gamedata_draw_wing from "./gamedata_draw_wing";
import { GameDataWing } from "./gamedata_wing";

/** `GlobalConfigData` row with the item ID of the ticket. */
const TICKET_ROW = 122;
const SINGLE_DRAW_COUNT = 1;
const MULTI_DRAW_COUNT = 5;
/** Seconds until the result is shown. The egg shakes in the meantime. */
const SHAKE_SECONDS = 1;

type Reward = [itemId: number, count: number];

const isWing = ([itemId]: Reward) => GameDataGoods.getItemConfig(itemId)?.itemType === ItemType.Wing;

/** Draws wings from an egg. */
@component("wing_draw_window")
export class WingDrawWindow extends Page {
  static readonly resPath = "prefab/hall/wing/draw/wing_draw_window";

  @ncg({ path: "held", type: "common_item_view" }) ownedItemView: CommonItemView;
  @ncg({ path: "egg:ske", type: "Skeleton" }) spine: Skeleton;
  @ncg("sheet.time_free.clock") clockIcon: Node;
  @ncg("sheet.time_free.time:lab") freeDrawLabel: Label;
  @ncg("sheet.btn_nor") oneButton: Node;
  @ncg("sheet.btn_nor.face.cost.costIcon:spr") oneIcon: Sprite;
  @ncg("sheet.btn_nor.face.cost.cost:lab") oneCostLabel: Label;
  @ncg("sheet.btn_nor.redpoint") badge: Node;
  @ncg("sheet.btn_sen") manyButton: Node;
  @ncg("sheet.btn_sen.face.cost.costIcon:spr") manyIcon: Sprite;
  @ncg("sheet.must:ric") guaranteeText: RichText;
  @ncg("recorder") recorder: Node;
  private isFree = false;
  private _costId = 0;
  /** Whether the player can start a draw. False while another draw is running. */
  private _drawTag = true;

  override onLoad() {
    super.onLoad();
    this._costId = ConfigLoad.GlobalConfigData.getInt(TICKET_ROW);
    this.recorder.active = core.Frame.isShowRecordNode();
    this.ownedItemView.initParams({ itemId: this._costId });
    for (const icon of [this.oneIcon, this.manyIcon]) GF.setTexture(icon, GF.getLocalItemPath(this._costId));
    Notifier.listen(GameEventType.GAME_DATA_USER, this.updateCostUI, this);
    Notifier.listen(GameEventType.WING_DRAW_UPDATE, this.updateSenMinimum, this);
    this.schedule(this.onUpdate, 1);
  }

  override onShow() {
    this.onUpdate();
    this.updateSenMinimum();
  }

  // Display

  private get ticketCount() {
    return GameDataPlayer.getItemCount(this._costId);
  }

  private onUpdate() {
    const secondsLeft = gamedata_draw_wing.getFreeWait();
    this.isFree = secondsLeft <= 0;
    this.clockIcon.active = !this.isFree;
    this.badge.active = this.isFree;
    this.freeDrawLabel.text = this.isFree
      ? "i18n_10426"
      : `i18n_830(${TimeUtils.getFormatTime(secondsLeft)})`;
    this.oneCostLabel.text = this.isFree ? "i18n_325" : `x${SINGLE_DRAW_COUNT * TICKETS_PER_WING_DRAW}`;
    this.updateCostUI();
  }

  /** Grays out a button if there are too few tickets. A tap then shows where to get them. */
  private updateCostUI() {
    GF.setNodeGray(
      this.oneButton,
      !this.isFree && this.ticketCount < SINGLE_DRAW_COUNT * TICKETS_PER_WING_DRAW,
      true,
    );
    GF.setNodeGray(this.manyButton, this.ticketCount < MULTI_DRAW_COUNT * TICKETS_PER_WING_DRAW, true);
  }

  private updateSenMinimum() {
    const remaining =
      gamedata_draw_wing.getWingMinimum() - GameDataWing.WingsManager.WingsDraw.GuaranteeCount;
    this.guaranteeText.text = withOutline(remaining < 2 ? "i18n_10427" : `i18n_10428(${remaining})`);
  }

  // Draws

  @ccg("sheet.btn_nor")
  onClickOnce() {
    this.tryDraw(SINGLE_DRAW_COUNT, this.isFree);
  }

  @ccg("sheet.btn_sen")
  onClickTen() {
    this.tryDraw(MULTI_DRAW_COUNT);
  }

  private tryDraw(count: number, isFree = false) {
    if (!this._drawTag) return;
    if (!isFree && this.ticketCount < count * TICKETS_PER_WING_DRAW) GF.showObtainWay(this._costId);
    else void this.startSenForge(count);
  }

  private async startSenForge(DrawCount: number) {
    this._drawTag = false;
    // Allow only one draw at a time, even if the player leaves the window and returns.
    const response = await runExclusively(WingDrawWindow, () =>
      holdPopupsDuring(sendRequest("WingDraw", { DrawCount })),
    );
    if (!response || response.Code) {
      this._drawTag = true;
      return;
    }
    const rewards = (response.Rewards ?? []) as Reward[];
    // Show the rewards even if the player has left the window in the meantime.
    if (!this.isAlive || !this.isShow) return this.showRewards(rewards, DrawCount);
    this.onUpdate();
    AudioHelper.playEffect("sounds/fight/roll");
    this.spine.play("hitted");
    this.spine.queue("stand", { loop: true });
    scheduler.once(rewards, () => this.showRewards(rewards, DrawCount), SHAKE_SECONDS);
  }

  private showRewards(rewards: Reward[], count: number) {
    const callback = () => {
      this._drawTag = true;
    };
    const drawAgainButton = {
      title: `i18n_10425(${count})`,
      itemId: this._costId,
      needNum: count,
      callback: () => (count === SINGLE_DRAW_COUNT ? this.onClickOnce() : this.onClickTen()),
    };
    const custom = this.isAlive && this.isShow ? drawAgainButton : undefined;
    const showAll = () => openWindow("wing_reward_show_window", { rewards, custom, callback });
    const wings = rewards.filter(isWing).map(([item]) => ({ item }));
    if (wings.length > 0) openWindow("wing_receive_window", { rewards: wings, callback: showAll });
    else showAll();
  }

  @ccg("help_btn")
  onClickHelp() {
    if (this._drawTag) openWindow("guild_help_window", { title: "i18n_281", name: "WingsDraw" });
  }

  override onClickClose() {
    if (this._drawTag) this.close();
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    wing_draw_window: number | undefined;
  }
}
