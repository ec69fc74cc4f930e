import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import { Node } from "#engine/node";
import { type Tween, tween } from "#engine/tween";
import type { Skeleton } from "#engine/widgets/skeleton";
import { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { CakeLevel } from "#scripts/game_data/rules/party_rules";
import { GravityComp } from "#scripts/global/widgets/gravity_comp";

/** Y position of the cake's next piece before players have added anything to it. */
const PIECE_TOP_Y = 88;
/** Y position of the next piece just before it is complete. */
const PIECE_BOTTOM_Y = 14;
/** Size of an item that is thrown onto the cake. */
const ITEM_WIDTH = 64;
/** Duration of the flight of an item that is thrown onto the cake, in seconds. */
const FLIGHT_SECONDS = 0.35;
const CONFETTI = "4:6;4:6;4:6;4:6;4:6";

/** The cake that all players build. Balloons carry its next piece, which comes down as players add items. */
@component("party_cake")
export class PartyCake extends BaseComponent {
  @ncg("cake:ske") cake: Skeleton;
  @ncg("next:ske") nextPiece: Skeleton;
  @ncg({ path: "confetti", comp: GravityComp, type: GravityComp }) confetti: GravityComp;
  private shownImage = "";
  private pieceTween: Tween | undefined = undefined;

  /** Shows the cake. `fraction` is the progress of the next piece. A finished cake has no next piece. */
  show({ cakeImage }: CakeLevel, next: CakeLevel | undefined, fraction: number) {
    const hasGrown = this.shownImage !== "" && this.shownImage !== cakeImage;
    this.shownImage = cakeImage;
    const showPieces = () => {
      this.cake.play(cakeImage, { loop: true });
      this.nextPiece.node.active = next !== undefined;
      if (next) this.nextPiece.play(`loop${next.cakeImage}`, { loop: true });
    };
    const y = PIECE_BOTTOM_Y + (PIECE_TOP_Y - PIECE_BOTTOM_Y) * (1 - Math.max(0, Math.min(1, fraction)));
    this.pieceTween?.stop();
    if (!hasGrown) {
      showPieces();
      this.pieceTween = tween(this.nextPiece.node).to(0.3, { y }, { easing: "quadOut" }).start() as Tween;
      return;
    }
    this.pieceTween = tween(this.nextPiece.node)
      .to(0.4, { y: 0 }, { easing: "bounceOut" })
      .call(() => {
        showPieces();
        this.bounce(0.12);
        this.confetti.setCount(CONFETTI);
        this.confetti.create();
      })
      // The following piece comes down from above.
      .set({ y: PIECE_TOP_Y + PIECE_BOTTOM_Y })
      .to(0.3, { y }, { easing: "quadOut" })
      .start() as Tween;
  }

  /** Shows an item that is thrown onto the cake. */
  throwItem(image: string, from: Point) {
    const node = this.node.addChild(new Node("piece"));
    node.setSize(ITEM_WIDTH, ITEM_WIDTH);
    node.addComponent(Sprite, { frame: image });
    const { x, y } = this.node.toLocal(from.x, from.y);
    node.setPosition(x, y);
    tween(node).to(FLIGHT_SECONDS, { x: 0 }).start();
    tween(node)
      .to(FLIGHT_SECONDS, { y: this.cake.node.y + ITEM_WIDTH, angle: 300 }, { easing: "backOut" })
      .call(() => {
        node.destroy();
        this.bounce();
      })
      .start();
  }

  /** Squashes the cake for a moment when something falls on it. */
  bounce(depth = 0.05) {
    const { node } = this.cake;
    tween(node)
      .to(0.07, { scaleX: 1 + depth, scaleY: 1 - depth }, { easing: "quadOut" })
      .to(0.25, { scaleX: 1, scaleY: 1 }, { easing: "backOut" })
      .start();
  }
}
