import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { SubPageView } from "#scripts/client_core/screens/subpage_view";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { getDrawnGloops, hasHighQualityGloop, rememberGloops } from "#scripts/commons/draws/drawn_gloops";
import type { TimedDraw } from "#scripts/commons/draws/timed_draw";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopupsDuring } from "#scripts/global/windows/popup_queue";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { runExclusively } from "#scripts/protocol/run_exclusively";

export type DrawResponse = ResponseFields<typeof ClientProtocols.RoleDraw>;

/** Seconds for which the machine rumbles before the result is shown. */
const MACHINE_SECONDS = 1;
const MULTI_DRAW_COUNT = 10;
const TITLE_BY_COUNT: Record<number, string> = { 1: "i18n_310", [MULTI_DRAW_COUNT]: "i18n_311" };

/** Base class of the pages that draw gloops for tickets, with a free draw from time to time. */
export abstract class TimedDrawView extends SubPageView {
  @ncg("held") ownedItemNode: Node;
  @ncg({ path: "held", type: "common_item_view" }) ownedItemView: CommonItemView;
  @ncg({ path: "machine:ske", type: "Skeleton" }) machine: Skeleton;
  @ncg("sheet.free.clock") clockIcon: Node;
  @ncg("sheet.free.time:lab") time: Label;
  @ncg("sheet.one:but.face.cost.costIcon:spr") oneIcon: Sprite;
  @ncg("sheet.one:but.face.cost.cost:lab") oneCostLabel: Label;
  @ncg("sheet.one:but.redpoint") badge: Node;
  @ncg("sheet.ten:but.face.cost.costIcon:spr") tenIcon: Sprite;
  @ncg("recorder") recorder: Node;
  isFree = false;
  /** Whether the player can start a draw. False until the rewards of the last one have been closed. */
  protected _drawTag = true;

  protected abstract readonly draw: TimedDraw;
  /** Row of `GlobalConfigData` with the item ID of the ticket. */
  protected abstract readonly ticketSettingId: number;
  protected abstract readonly helpName: string;
  protected abstract request(count: number): Promise<DrawResponse>;

  override onLoad() {
    super.onLoad();
    this.recorder.active = core.Frame.isShowRecordNode();
    this.ownedItemView.initParams({ itemId: this.ticketId });
    for (const icon of [this.oneIcon, this.tenIcon]) GF.setTexture(icon, GF.getLocalItemPath(this.ticketId));
    this.updateFreeDraw();
    this.schedule(this.updateFreeDraw, 1);
  }

  get ticketId() {
    return ConfigLoad.GlobalConfigData.getInt(this.ticketSettingId);
  }

  @ccg("sheet.one:but")
  onClickOne() {
    this.tryDraw(1, this.draw.getFreeWait() <= 0);
  }

  @ccg("sheet.ten:but")
  onClickTen() {
    this.tryDraw(MULTI_DRAW_COUNT);
  }

  @ccg("help:but")
  onClickHelp() {
    if (this._drawTag) openWindow("guild_help_window", { title: "i18n_281", name: this.helpName });
  }

  /** Called when the player has too few tickets. */
  protected offerTickets() {
    GF.showObtainWay(this.ticketId);
  }

  private tryDraw(count: number, isFree = false) {
    if (!this._drawTag) return;
    if (!isFree && GameDataPlayer.getItemCount(this.ticketId) < count) this.offerTickets();
    else void this.drawGloops(count);
  }

  protected async drawGloops(count: number) {
    this._drawTag = false;
    // Allow only one draw until the response arrives, even if it takes long, or the player leaves the page
    // and returns.
    const response = await runExclusively(this.draw, () => {
      rememberGloops();
      return holdPopupsDuring(this.request(count));
    });
    if (!response || response.Code) {
      this._drawTag = true;
      return;
    }
    // Show the rewards even if the player has left the page.
    if (!this.isAlive) return this.reveal(response, count);
    this.updateFreeDraw();
    AudioHelper.playEffect("sounds/fight/roll");
    this.machine.play("hitted");
    this.machine.queue("stand", { loop: true });
    scheduler.once(response, () => this.reveal(response, count), MACHINE_SECONDS);
  }

  private reveal(response: DrawResponse, count: number) {
    const rewards = response.Rewards ?? [];
    const gloops = getDrawnGloops(rewards);
    const custom = {
      title: TITLE_BY_COUNT[count],
      itemId: this.ticketId,
      needNum: count,
      callback: () => (count === 1 ? this.onClickOne() : this.onClickTen()),
    };
    const callback = () => this.finish(response, hasHighQualityGloop(rewards));
    const showAll = () => openWindow("reward_show_window", { rewards, custom, callback });
    if (gloops.length > 0) openWindow("role_receive_window", { rewards: gloops, callback: showAll });
    else showAll();
  }

  protected finish(_response: DrawResponse, hasHighQuality: boolean) {
    this._drawTag = true;
    if (hasHighQuality) getFeature("markData").popRoleWindow();
  }

  private updateFreeDraw() {
    const waitSeconds = this.draw.getFreeWait();
    this.isFree = waitSeconds <= 0;
    this.clockIcon.active = !this.isFree;
    this.badge.active = this.isFree;
    this.time.text = this.isFree ? "i18n_975" : `i18n_830(${TimeUtils.getFormatTime(waitSeconds)})`;
    this.oneCostLabel.text = this.isFree ? "i18n_325" : "x1";
  }
}
