import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Point } from "#engine/geometry";
import { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { ItemFlight } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { FlyAnim } from "./fly_anim";

/** Layer of the hall on which items fly when `FlyItem` is triggered. */
@component("fly_anim_new")
export class FlyAnimCtr extends FlyAnim {
  /**
   * Destination of the icons as a world position, by item ID. Set by the screens that show the count of the
   * item.
   */
  static readonly targetPosMap: Record<number, Point | null | undefined> = {};

  override onEnable() {
    Notifier.listen(GameEventType.FlyItem, this.onFlyItem, this);
  }

  override onDisable() {
    Notifier.ignore(GameEventType.FlyItem, this.onFlyItem, this);
  }

  private onFlyItem({
    flyType,
    itemId,
    itemNum,
    startWorldPosOrNode: start,
    endWorldPos,
    scale,
  }: ItemFlight) {
    const from = start instanceof Node ? start.worldPosition : start;
    // Items without a destination leave the screen at the top.
    const aboveScreen = { x: 0, y: game.visibleSize.height / 2 + 60 };
    const to = endWorldPos ?? FlyAnimCtr.targetPosMap[itemId] ?? aboveScreen;
    this.playWithScale(flyType, itemId, itemNum, from, to, scale);
  }
}
