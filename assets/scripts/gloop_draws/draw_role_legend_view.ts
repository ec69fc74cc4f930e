import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { RichText } from "#engine/widgets/rich_text";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import draw from "./gamedata_draw_role_legend";
import { type DrawResponse, TimedDrawView } from "./timed_draw_view";

const NO_LEGEND_TEXT = "i18n_13451";
const LEGEND_CHOSEN_TEXT = "i18n_13452";
/** Seconds until another tap can repeat the message that no legend is chosen. */
const TAP_COOLDOWN_SECONDS = 1;
const SECOND_WINDOW_DELAY_SECONDS = 0.1;

/**
 * Page of the Legend Summon. The only legendary gloop that it can bring is the one that the player has
 * chosen.
 */
@component("draw_role_legend_view")
export class DrawRoleLegendView extends TimedDrawView {
  static readonly resPath = "prefab/hall/shop/draw_role/draw_role_legend_view";

  @ncg("target.icon:spr") icon: Sprite;
  @ncg("target.add") addIcon: Node;
  @ncg("target.text:ric") targetText: RichText;
  protected readonly draw = draw;
  protected readonly ticketSettingId = 8000012;
  protected readonly helpName = "LegendGloopDraw";

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.DrawRoleLegendRewardChange, this.showTarget, this);
    Notifier.listen(FrameEvent.DrawRoleLegendRewardDrawCnt, this.showTarget, this);
    this.showTarget();
  }

  @ccg("target.select:but")
  onClickSelect() {
    openWindow("draw_role_legend_selecte_window");
  }

  @ccg("box:but")
  onClickBox() {
    openWindow("draw_role_legend_shop_window");
  }

  protected override offerTickets() {
    this.onClickBox();
  }

  protected request(count: number) {
    return draw.requestLegendBlopDraw(count);
  }

  protected override async drawGloops(count: number) {
    if (draw.getEquipRewardId()) return super.drawGloops(count);
    this._drawTag = false;
    this.scheduleOnce(() => {
      this._drawTag = true;
    }, TAP_COOLDOWN_SECONDS);
    GF.showTip(NO_LEGEND_TEXT);
  }

  protected override finish(response: DrawResponse, hasHighQuality: boolean) {
    super.finish(response, hasHighQuality);
    const rewards = response.LastRewards ?? [];
    if (rewards.length > 0)
      scheduler.once(
        rewards,
        () => openWindow("reward_show_window", { rewards }),
        SECOND_WINDOW_DELAY_SECONDS,
      );
  }

  private showTarget() {
    const target = draw.getEquipRewardId();
    this.addIcon.active = !target;
    this.icon.node.active = Boolean(target);
    if (target) GF.setTexture(this.icon, GF.getLocalItemPath(target));
    const text = target ? LEGEND_CHOSEN_TEXT : NO_LEGEND_TEXT;
    this.targetText.text = `<outline color=black width=3><color=#ffffff>${text}</color></outline>`;
  }
}
