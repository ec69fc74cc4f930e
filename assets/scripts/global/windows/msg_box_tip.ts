import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { TouchMode } from "#scripts/client_core/screens/ui_enum";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { MissedRequests } from "./missed_requests";

const NAME = "msg_box_tip";
const missed = new MissedRequests(NAME);

const MAX_LINE_WIDTH = 560;
const PADDING = 34;
const GAP = 8;
/** Seconds that a tip stays for each of its lines. */
const SECONDS_PER_LINE = 1.5;
const FADE_SECONDS = 0.25;
const RISE_TAG = "rise";
/** Default distance above the middle of the screen. */
const DEFAULT_Y = 160;
/**
 * Windows that may open right after a tip. The tip moves above them, because their backdrop would cover it.
 */
const WINDOWS_BELOW_TIPS = [
  "reward_show_window",
  "mine_reward_window",
  "zhtw_draw_reward_window",
  "fight_result_fail",
  "com_exchange_window",
] as const;

/**
 * A short text that disappears by itself. A new tip pushes the older ones up, and replaces a tip with the
 * same text.
 */
@component("msg_box_tip")
export class MsgBoxTip extends BaseWindow {
  static readonly resPath = "prefab/common/msg_box_tip";

  override duplicate = true;
  override touchEnabled = false;
  override touchMode = TouchMode.None;

  @ncg("panel") panel: Node;
  @ncg("panel.text:lab") label: Label;
  /** Position that the panel is moving to, above the middle of the screen. */
  private targetY = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(UIEvents.VIEW_SHOW_FINISH, this.stayOnTop, this);
  }

  override onShow(param: { text?: string; offsetY?: number } = {}) {
    const { offsetY = DEFAULT_Y } = param;
    missed.repeat(this);
    const { panel, label } = this;
    if (param.text) label.text = param.text;
    this.fitPanel();
    this.targetY = panel.y = offsetY;
    this.pushOverlappingTips();
    panel.scale = 0.7;
    panel.opacity = 0;
    tween(panel)
      .to(0.18, { scale: 1, opacity: 255 }, { easing: "backOut" })
      .delay(SECONDS_PER_LINE * label.lines.length)
      .to(FADE_SECONDS, { opacity: 0 }, { easing: "quadIn" })
      .call(() => this.close())
      .start();
  }

  private fitPanel() {
    const { panel, label } = this;
    label.measure();
    if (label.node.width > MAX_LINE_WIDTH) {
      label.overflow = "grow";
      label.node.width = MAX_LINE_WIDTH;
      label.measure();
    }
    panel.setSize(label.node.width + 2 * PADDING, label.node.height + PADDING);
  }

  private stayOnTop({ root }: BaseWindow) {
    if (this.root && WINDOWS_BELOW_TIPS.some((name) => name === root?.viewName)) this.root.siblingIndex = -1;
  }

  /** Moves tips that overlap this one up, together with those above them. */
  private pushOverlappingTips() {
    let below: MsgBoxTip = this;
    for (const proxy of ViewFactory.findView(NAME)) {
      const other = proxy.getMainComp() as unknown as MsgBoxTip | undefined;
      if (other === this || !other?.isShow) continue;
      if (other.label.text === this.label.text) other.close();
      if (!other.isShow || !below.overlaps(other)) continue;
      other.moveUp(below.targetY + below.getMinDistance(other));
      below = other;
    }
  }

  private getMinDistance(other: MsgBoxTip) {
    return (this.panel.height + other.panel.height) / 2 + GAP;
  }

  private overlaps(other: MsgBoxTip) {
    return Math.abs(other.targetY - this.targetY) < this.getMinDistance(other);
  }

  private moveUp(targetY: number) {
    this.targetY = targetY;
    tweens.stopTag(RISE_TAG, this.panel);
    tween(this.panel).withTag(RISE_TAG).to(0.15, { y: targetY }, { easing: "quadOut" }).start();
  }
}
