import { component } from "#engine/component";
import { game } from "#engine/game";
import { type Node, NodeEvent } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import type { TouchEvent, WheelEvent } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GuideFinishEvent, GuideStyle } from "#scripts/commons/guide/guide_def";
import { GuideUtils } from "#scripts/commons/guide/guide_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { GuideEntity } from "./guide_entity";
import type { GuideStyleBase } from "./guide_style_base";
import type { GuideStyleBlank } from "./guide_style_blank";
import { GuideStyleEmbedded } from "./guide_style_embedded";
import type { GuideStyleUpgradeProp } from "./guide_style_upgrade_prop";

const { touchStart, touchMove, touchEnd, touchCancel, wheel } = NodeEvent;

/** Seconds after which the step is drawn again, because pages slide in and lists scroll. */
const REDRAW_TIMES_SECONDS = [0, 1, 2, 3];

/**
 * Seconds for which taps can't close a text that has just appeared, because they were meant for what was
 * there before. Measured in game time, in which a frozen screen counts as a short moment.
 */
const IGNORE_TAPS_SECONDS = 0.5;

/** Difference between the height of the bubble and that of its text. */
const BUBBLE_PADDING = 60;
const TEXT_OFFSET_Y = 3;
const HAND_OFFSET_Y = 30;

/**
 * Draws a step of the tutorial over the hall. Touches also reach the screen below, except during a dialog and
 * on the dark area of a forced step.
 */
@component("guide_view")
export class GuideView extends BaseView {
  static readonly resPath = "prefab/guide/guide_view";

  @ncg("win_node") winNode: Node;
  @ncg("win_node.dialog") dialogNode: Node;
  @ncg("win_node.dialog.player") player: Node;
  @ncg("win_node.dialog.bg") bubble: Node;
  @ncg("win_node.dialog.bg.desc:ric") desc: RichText;
  @ncg("win_node.dialog.bg.hand") dialogHand: Node;
  @ncg("win_node.dialog.click") dialogClickNode: Node;
  @ncg("win_node.mask") maskNode: Node;
  @ncg("win_node.upgrade_prop") upgradeNode: Node;
  @ncg("win_node.blank") blankNode: Node;
  @ncg("win_node.embedded_guide") embeddedGuideNode: Node;
  @ncg("win_node.click") clickNode: Node;
  @ncg("win_node.debug") debugNode: Node;
  @ncg("win_node.debug.guide_id:lab") guideIdLbl: Label;
  guideEntity: GuideEntity | undefined = undefined;
  /** Number of the frame in which the last dialog was hidden. */
  private dialogEndFrame = -1;
  /** Whether the text has just appeared on its own, and not because the player closed a dialog. */
  private ignoresTaps = false;
  maskStyle: GuideStyleBase;
  upgradePropStyle: GuideStyleUpgradeProp;
  blankStyle: GuideStyleBlank;
  embeddedStyle: GuideStyleEmbedded | undefined = undefined;

  override onLoad() {
    super.onLoad();
    this.maskStyle = UIUtils.addScriptComponent(this.maskNode, "guide_style_base") as GuideStyleBase;
    this.upgradePropStyle = UIUtils.addScriptComponent(
      this.upgradeNode,
      "guide_style_upgrade_prop",
    ) as GuideStyleUpgradeProp;
    this.blankStyle = UIUtils.addScriptComponent(this.blankNode, "guide_style_blank") as GuideStyleBlank;
    this.embeddedGuideNode.active = false;
    this.clickNode.on(touchStart, this.onStart, this);
    this.clickNode.on(touchMove, this.onMove, this);
    this.clickNode.on(touchEnd, this.onEnd, this);
    this.clickNode.on(touchCancel, this.onCancel, this);
    this.clickNode.on(wheel, this.onWheel, this);
    this.dialogClickNode.on(touchStart, (event: TouchEvent) => this.onDialogTouched(event, true), this);
    this.dialogClickNode.on(touchEnd, (event: TouchEvent) => this.onDialogTouched(event, false), this);
  }

  startGuide(entity: GuideEntity) {
    // Accept taps immediately after a dialog, because the player expects the next text.
    if (game.frameCount !== this.dialogEndFrame) {
      this.ignoresTaps = true;
      this.scheduleOnce(this.acceptTaps, IGNORE_TAPS_SECONDS);
    }
    this.guideEntity = entity;
    this.updateGuide();
    this.showWithScreen();
    for (const seconds of REDRAW_TIMES_SECONDS)
      this.scheduleOnce(() => entity === this.guideEntity && this.updateGuide(), seconds);
  }

  /** Shows the pointer together with the window that it points into, which may still be loading. */
  private showWithScreen() {
    this.winNode.opacity = screenReveal.isHidingScreen ? 0 : 255;
    if (screenReveal.isHidingScreen) this.scheduleOnce(this.showWithScreen);
  }

  hideGuide() {
    GuideUtils.logGuide("hide guide view");
    if (this.guideEntity?.isDialog()) this.dialogEndFrame = game.frameCount;
    this.guideEntity = undefined;
    this.node.active = false;
    this.maskStyle.clear();
    this.upgradePropStyle.clear();
    this.blankStyle.clear();
    this.takeBackEmbedded();
    this.embeddedStyle?.clear();
  }

  updateGuide() {
    const entity = this.guideEntity;
    if (!entity) return;
    this.guideIdLbl.text = `${entity.id}`;
    this.debugNode.active = DEBUG_MODEL;
    this.node.active = true;
    for (const node of [this.dialogNode, this.maskNode, this.upgradeNode, this.blankNode])
      node.active = false;
    this.takeBackEmbedded();
    if (entity.target) this.draw(entity);
    else getFeature("GuideManager").interruptGuide();
  }

  @ccg("win_node.debug.skip:but")
  onClickSkip() {
    getFeature("GuideManager").skipGudie();
  }

  private draw(entity: GuideEntity) {
    switch (entity.style) {
      case GuideStyle.Dialog:
        this.showDialog(entity, true);
        break;
      case GuideStyle.Mask:
      case GuideStyle.MaskNoHand:
        if (entity.getShowTxt()) this.showDialog(entity, false);
        this.maskNode.active = true;
        this.maskStyle.updateUI(entity);
        break;
      case GuideStyle.UpgradeProp:
        this.upgradeNode.active = true;
        this.upgradePropStyle.updateUI(entity);
        break;
      case GuideStyle.Embedded:
        this.getOrCreateEmbeddedStyle().node.active = true;
        this.getOrCreateEmbeddedStyle().updateUI(entity);
        break;
      case GuideStyle.Blank:
        this.blankNode.active = true;
        this.blankStyle.updateUI(entity);
        break;
    }
  }

  private showDialog(entity: GuideEntity, hasHand: boolean) {
    UIUtils.setTexture(this.player, `images/guide/player${entity.player}`);
    this.dialogNode.setPosition(entity.x, entity.y);
    this.dialogNode.active = true;
    this.dialogHand.active = hasHand;
    this.desc.text = entity.getDesc();
    this.bubble.height = this.desc.node.height + BUBBLE_PADDING;
    this.desc.node.y = this.desc.node.height / 2 + TEXT_OFFSET_Y;
    this.dialogHand.y = HAND_OFFSET_Y - this.bubble.height / 2;
  }

  private getOrCreateEmbeddedStyle() {
    if (!this.embeddedStyle?.isValid) {
      const node = UIUtils.instantiate(this.embeddedGuideNode);
      this.winNode.addChild(node);
      this.embeddedStyle = node.addComponent(GuideStyleEmbedded);
    }
    return this.embeddedStyle;
  }

  /** Moves the pointer back, because it may be inside another screen and would be destroyed with it. */
  private takeBackEmbedded() {
    const node = this.embeddedStyle?.isValid ? this.embeddedStyle.node : undefined;
    if (!node) return;
    node.active = false;
    if (node.parent !== this.winNode) node.moveToParent(this.winNode);
  }

  /**
   * Passes a touch on to the nodes below. With `guideDialogCommonClick`, dialogs are an exception, because a
   * touch anywhere continues them.
   */
  private passToTarget(event: TouchEvent | WheelEvent) {
    if (!this.guideEntity?.isDialog() || !SystemInfo.guideDialogCommonClick) event.pass();
  }

  private onStart(event: TouchEvent) {
    this.passToTarget(event);
    GuideUtils.logGuide("touch start");
    Notifier.trigger(GameEventType.GUIDE_TOUCH_START, event);
  }

  private onMove(event: TouchEvent) {
    GuideUtils.logGuide("touch move");
    Notifier.trigger(GameEventType.GUIDE_TOUCH_MOVE, event);
  }

  private onEnd(event: TouchEvent) {
    GuideUtils.logGuide("touch end");
    Notifier.trigger(GameEventType.GUIDE_TOUCH_END, event);
    const waitsForTarget = this.guideEntity?.style === GuideStyle.Mask;
    if (SystemInfo.guideDialogCommonClick && this.dialogNode.active && !waitsForTarget) this.reportRead();
  }

  private onCancel(event: TouchEvent) {
    GuideUtils.logGuide("touch cancel");
    Notifier.trigger(GameEventType.GUIDE_TOUCH_CANCEL, event);
  }

  /** Treats the mouse wheel like a canceled touch, because a list keeps moving after it as after a swipe. */
  private onWheel(event: WheelEvent) {
    this.passToTarget(event);
    Notifier.trigger(GameEventType.GUIDE_TOUCH_CANCEL, event);
  }

  private onDialogTouched(event: TouchEvent, isStart: boolean) {
    if (isStart && !this.guideEntity?.isDialog()) event.pass();
    if (SystemInfo.guideDialogCommonClick || Boolean(SystemInfo.guideDialogStart) !== isStart) return;
    GuideUtils.logGuide("click dialog");
    this.reportRead();
  }

  private acceptTaps() {
    this.ignoresTaps = false;
  }

  private reportRead() {
    if (this.ignoresTaps) return;
    getFeature("GuideManager").sendFinishEvent(GuideFinishEvent.click_guide);
  }
}
