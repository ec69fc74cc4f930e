import { component } from "#engine/component";
import { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GuideUpgradeProp } from "#scripts/commons/guide/guide_def";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { GuideEntity } from "./guide_entity";
import { GuideStyleBase } from "./guide_style_base";
import { GuideTargetHandler } from "./guide_target_handler";

/** Start and distance of the pointer's swipe. */
const SWIPE_PATHS = {
  [GuideUpgradeProp.ScrollDown]: { from: -200, by: -250 },
  [GuideUpgradeProp.ScrollUp]: { from: -450, by: 250 },
};
/**
 * Interval in seconds and number of the checks after a touch. They continue for three seconds, because a
 * released list keeps moving for a while.
 */
const SCROLL_CHECKS = { interval: 0.1, repeat: 31 };

/** Points at a row of the upgrades, or shows how to scroll to it. */
@component("guide_style_upgrade_prop")
export class GuideStyleUpgradeProp extends GuideStyleBase {
  @ncg("scroll") scrollNode: Node;
  @ncg("scroll_click") scrollClickNode: Node;
  upgradePropState: GuideUpgradeProp | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUIDE_TOUCH_MOVE, this.updateTarget, this);
    Notifier.listen(GameEventType.GUIDE_TOUCH_END, this.followScrolling, this);
    Notifier.listen(GameEventType.GUIDE_TOUCH_CANCEL, this.followScrolling, this);
  }

  override updateUI(entity: GuideEntity) {
    this.begin(entity);
    const target = entity.target?.type ? GuideTargetHandler.getTarget(entity.target) : undefined;
    if (target === GuideUpgradeProp.ScrollUp || target === GuideUpgradeProp.ScrollDown) {
      this.hideTarget();
      this.showSwipe(target);
      return;
    }
    this.hideSwipe();
    if (target instanceof Node) this.updateMask(target);
    else this.giveUp();
  }

  override clear() {
    super.clear();
    this.hideSwipe();
    this.unschedule(this.updateTarget);
  }

  protected override onTargetLost() {
    this.updateTarget();
  }

  private updateTarget() {
    if (this.guideEntity && this.node.activeInHierarchy) this.updateUI(this.guideEntity);
  }

  private followScrolling() {
    if (!this.guideEntity) return;
    this.schedule(this.updateTarget, SCROLL_CHECKS.interval, SCROLL_CHECKS.repeat);
  }

  private hideTarget() {
    this.target = undefined;
    const dark = [this.topNode, this.bottomNode, this.leftNode, this.rightNode];
    for (const node of [...dark, this.lightNode, this.rimNode, this.handNode]) node.active = false;
  }

  private showSwipe(state: GuideUpgradeProp) {
    if (state === this.upgradePropState) return;
    this.hideSwipe();
    this.upgradePropState = state;
    const { from, by } = SWIPE_PATHS[state];
    this.scrollNode.active = true;
    this.scrollNode.setPosition(0, from);
    const swipe = tween(this.scrollNode).set({ y: from }).by(1, { y: by }).delay(1);
    tween(this.scrollNode).forever(swipe).start();
  }

  private hideSwipe() {
    tweens.stopTarget(this.scrollNode);
    this.scrollNode.active = false;
    this.upgradePropState = undefined;
  }
}
