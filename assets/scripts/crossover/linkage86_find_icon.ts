import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { type HiddenIcon, Linkage86Manager } from "./gamedata_linkage86";

/** A visitor that hides on a screen. When it is tapped, it runs away and counts as found. */
@component("linkage86_find_icon")
export class linkage86FindIcon extends BaseView {
  static readonly resPath = "prefab/hall/activity/linkage86/linkage86_find_icon";

  @ncg({ path: "icon86", type: "Skeleton" }) figure: Skeleton;
  @ncg("name86") nameNode: Node;
  private index = -1;
  /** Scale on the z axis. It decides to which side the visitor runs away. */
  private scaleZ = 1;
  private isLeaving = false;

  override init(icon?: HiddenIcon) {
    // Ignore the first call, in which the base class passes no icon.
    if (!icon) return;
    const { index, pos, rotate, scale, showName = false } = icon;
    this.index = index;
    this.node.setPosition(pos.x ?? 0, pos.y ?? 0);
    if (rotate !== undefined) this.node.angle = rotate;
    if (scale) {
      this.node.scaleX = scale.x ?? 1;
      this.node.scaleY = scale.y ?? 1;
      this.scaleZ = scale.z ?? 1;
    }
    this.nameNode.active = showName;
    screenReveal.hidePartUntilLoaded(this.node);
    // Remove this visitor when it is found elsewhere, because it may hide on two open screens.
    Notifier.listen(GameEventType.LINKAGE86_RED, this.onFound, this);
  }

  @ccg("")
  onBtnClick() {
    if (this.isLeaving) return;
    this.isLeaving = true;
    this.nameNode.active = false;
    const leave = this.figure.play(this.scaleZ === 1 ? "r" : "l");
    this.figure.onComplete = (playing) => {
      if (playing !== leave) return;
      this.node.active = false;
      this.node.destroy();
    };
    Linkage86Manager.setFound(this.index);
  }

  private onFound() {
    if (!this.isLeaving && Linkage86Manager.isFound(this.index)) this.node.destroy();
  }
}
