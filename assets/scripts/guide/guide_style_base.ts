import { component } from "#engine/component";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { Touch, TouchEvent } from "#engine/touch";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GuideFinishEvent, GuideStyle } from "#scripts/commons/guide/guide_def";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { GuideEntity } from "./guide_entity";
import { GuideTargetHandler } from "./guide_target_handler";

/** Distance by which the bright area extends beyond the target. */
const TARGET_MARGIN = 10;
/**
 * Child of a target that marks the bright area, for targets with a ribbon or badge beyond their edges. Other
 * targets are the area themselves.
 */
const BRIGHT_AREA = "bright_area";
/** Size of the dark cover. Larger than every screen. */
const COVER_WIDTH = 4000;
/** Extent of the pointer from the tip of its finger, which points up and to the left. */
const HAND_SIZE = { right: 92, down: 112 };

const clamp = (value: number, edge: number) => Math.max(-edge, Math.min(edge, value));

/** Flips the pointer at the edge of the screen, so that it stays visible. */
export function keepOnScreen(hand: Node) {
  const { x, y } = hand.worldPosition;
  const { width, height } = game.visibleSize;
  hand.setScale(x + HAND_SIZE.right > width / 2 ? -1 : 1, y - HAND_SIZE.down < -height / 2 ? -1 : 1);
}

const isTouchOn = (target: Node | undefined, { x, y }: Touch) => {
  if (!target?.isValid) return false;
  const box = target.worldBox;
  return x >= box.x && x <= box.x + box.width && y >= box.y && y <= box.y + box.height;
};

/**
 * Marks the target of a step with a frame and, in most styles, a pointer. A forced step also darkens
 * everything else.
 */
@component("guide_style_base")
export class GuideStyleBase extends BaseComponent {
  @ncg("top") topNode: Node;
  @ncg("bottom") bottomNode: Node;
  @ncg("left") leftNode: Node;
  @ncg("right") rightNode: Node;
  /** Frame around the target while the rest is dark. */
  @ncg("mask") lightNode: Node;
  /** Frame around the target while nothing is dark. */
  @ncg("mask-001") rimNode: Node;
  @ncg("hand-001") handNode: Node;
  guideEntity: GuideEntity | undefined = undefined;
  protected target: Node | undefined = undefined;
  /** Whether the touch began on the target, which may have moved since. */
  private isPressed = false;
  /** Whether the player has just touched the target. The touch is reported in the next frame. */
  isTouched = false;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUIDE_TOUCH_START, this.onPressed, this);
    Notifier.listen(GameEventType.GUIDE_TOUCH_END, this.onTouched, this);
  }

  updateUI(entity: GuideEntity) {
    this.begin(entity);
    const target = GuideTargetHandler.getTarget(entity.target);
    if (target instanceof Node) this.updateMask(target);
    else this.giveUp();
  }

  /**
   * Marks a node as the target. The frame and the pointer then follow it in each frame, because it may still
   * move.
   */
  updateMask(target: Node) {
    this.target = target;
    const isForced = this.guideEntity?.isForced() ?? false;
    for (const node of [this.topNode, this.bottomNode, this.leftNode, this.rightNode]) node.active = isForced;
    this.handNode.active = this.guideEntity?.style !== GuideStyle.MaskNoHand;
    this.lightNode.active = isForced;
    this.rimNode.active = !isForced;
    this.moveToTarget(target);
  }

  clear() {
    // Cancel the pending report of a touch, because a touch that ended this step must not finish the next
    // one.
    scheduler.unschedule(this, this.reportTouch);
    this.target = undefined;
    this.guideEntity = undefined;
    this.isPressed = false;
    this.isTouched = false;
  }

  override update(_seconds: number) {
    if (!this.target || this.isTouched) return;
    if (this.target.isValid && this.target.activeInHierarchy) this.moveToTarget(this.target);
    else this.onTargetLost();
  }

  protected begin(entity: GuideEntity) {
    if (this.guideEntity !== entity) this.isTouched = false;
    this.guideEntity = entity;
  }

  /**
   * Looks for the target again. A page that was redrawn has a new target in the same place, which hasn't been
   * pressed yet.
   */
  protected onTargetLost() {
    this.isPressed = false;
    if (this.guideEntity) this.updateUI(this.guideEntity);
  }

  /** Interrupts the step if the target is missing, unless it has disappeared after the player's touch. */
  protected giveUp() {
    if (!this.isTouched) getFeature("GuideManager").interruptGuide();
  }

  private moveToTarget(target: Node) {
    const { x, y, width, height } = (target.getChildByName(BRIGHT_AREA) ?? target).worldBox;
    const right = game.visibleSize.width / 2;
    const top = game.visibleSize.height / 2;
    const lowerLeft = this.node.toLocal(clamp(x - TARGET_MARGIN, right), clamp(y - TARGET_MARGIN, top));
    const upperRight = this.node.toLocal(
      clamp(x + width + TARGET_MARGIN, right),
      clamp(y + height + TARGET_MARGIN, top),
    );
    const hole = {
      x: lowerLeft.x,
      y: lowerLeft.y,
      width: upperRight.x - lowerLeft.x,
      height: upperRight.y - lowerLeft.y,
    };
    const middle = { x: hole.x + hole.width / 2, y: hole.y + hole.height / 2 };
    setBounds(this.topNode, middle.x, hole.y + hole.height + COVER_WIDTH / 2, COVER_WIDTH, COVER_WIDTH);
    setBounds(this.bottomNode, middle.x, hole.y - COVER_WIDTH / 2, COVER_WIDTH, COVER_WIDTH);
    setBounds(this.leftNode, hole.x - COVER_WIDTH / 2, middle.y, COVER_WIDTH, hole.height);
    setBounds(this.rightNode, hole.x + hole.width + COVER_WIDTH / 2, middle.y, COVER_WIDTH, hole.height);
    for (const node of [this.lightNode, this.rimNode])
      setBounds(node, middle.x, middle.y, hole.width, hole.height);
    this.handNode.setPosition(middle.x, middle.y + (this.guideEntity?.handOffsetY ?? 0));
    keepOnScreen(this.handNode);
  }

  private onPressed({ touch }: TouchEvent) {
    this.isPressed = isTouchOn(this.target, touch);
  }

  /** Reports a touch on the target one frame later, because the target's own button has to react first. */
  private onTouched({ touch }: TouchEvent) {
    if (touch.isIgnored || !this.node.activeInHierarchy || this.isTouched) return;
    if (!this.isPressed || !isTouchOn(this.target, touch)) return;
    this.isTouched = true;
    scheduler.once(this, this.reportTouch);
  }

  private reportTouch() {
    const entity = this.guideEntity;
    getFeature("GuideManager").sendFinishEvent(GuideFinishEvent.click_guide);
    // Continue to show the target if the step waits for more than a touch.
    if (entity && this.guideEntity === entity) this.isTouched = false;
  }
}

function setBounds(node: Node, x: number, y: number, width: number, height: number) {
  node.setPosition(x, y);
  node.setSize(width, height);
}
