import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import type { GravityComp } from "#scripts/global/widgets/gravity_comp";

const LAST_STAGE = 5;
/** Maximum distance of a gift's flight from the straight line. */
const ARC_WIDTH = 100;

/**
 * Animates the reward for a growth stage that an animal has reached through a visitor's spin of the wheel: it
 * flies to the animal's owner, with fireworks.
 */
@component("farm_gift_flight")
export class FarmGiftFlight extends BaseComponent {
  static override readonly values = ["box"];

  /** Image of the reward for the last growth stage. */
  box = "";
  @ncg({ list: "progress.gifts.gift[1-4]", type: "Sprite" }) gifts: Sprite[];
  @ncg({ list: ["left_yanhua", "right_yanhua"], type: "gravity_comp" }) fireworks: GravityComp[];

  fly(item: number, stage: number, from: Node, to: Node) {
    const sprite = this.gifts[stage - 2];
    if (!sprite) return;
    const { node } = sprite;
    GF.setTexture(sprite, stage === LAST_STAGE ? this.box : GF.getLocalItemPath(item));
    node.active = true;
    node.worldPosition = from.worldPosition;
    const start = node.position;
    node.worldPosition = to.worldPosition;
    const end = node.position;
    node.position = start;
    // Fly in an arc toward the middle, because on a phone there is no room beside the last gift.
    const arcWidth = from.worldPosition.x > 0 ? -ARC_WIDTH : ARC_WIDTH;
    const getX = (fraction: number) =>
      start.x + (end.x - start.x) * fraction + arcWidth * Math.sin(Math.PI * fraction);
    tween(node)
      .to(1, { x: getX, y: end.y })
      .hide()
      .call(() => {
        for (const firework of this.fireworks) firework.create();
      })
      .start();
  }
}
