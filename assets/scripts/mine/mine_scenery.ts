import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { tween, tweens } from "#engine/tween";
import type { Skeleton } from "#engine/widgets/skeleton";
import { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { PITCH, SCROLL } from "./mine_grid";
import { earthTint } from "./mine_look";

/** Height of a piece of the background. */
const PIECE = 488;
const TILES = ["1", "2", "3", "4", "5", "6", "7", "8", "9"].map((name) => `move_bg.${name}`);
/** The piece that the view is in the middle of. */
const MIDDLE = 4;
const TURN = 360;

/** What surrounds the shaft and moves when the player gets deeper: earth, gears, and those who turn them. */
@component("mine_scenery")
export class MineScenery extends BaseComponent {
  @ncg("move_bg") background: Node;
  @ncg({ list: TILES, type: "Node" }) pieces: Node[];
  @ncg("depth.left_gear") leftGear: Node;
  @ncg("depth.right_gear") rightGear: Node;
  @ncg({ path: "worker_down", type: "Skeleton" }) workerDown: Skeleton;
  @ncg("touch_block") touchBlock: Node;

  override onLoad() {
    super.onLoad();
    // Who digs fast taps on while the view follows him. He still means the ground, and not what lay over it meanwhile.
    const ignore = ({ touch }: TouchEvent) => {
      touch.isIgnored = true;
    };
    this.touchBlock.on(NodeEvent.touchStart, ignore, this);
  }

  moveTo(y: number, rows: number) {
    tweens.stopTarget(this.background);
    this.touchBlock.active = true;
    tween(this.background)
      .to(rows > 0 ? SCROLL : 0, { y })
      .call(() => this.settle(y))
      .start();
    if (rows > 0) this.work();
  }

  /** Nine pieces follow the view, however deep it gets. */
  private settle(y: number) {
    this.touchBlock.active = false;
    const above = Math.ceil(y / PIECE);
    for (const [place, piece] of this.pieces.entries()) {
      const depth = above + place - MIDDLE;
      piece.setPosition(0, -PIECE * depth);
      // Above the ground there is only the sky.
      piece.active = depth >= 0;
      const sprite = piece.getComponent(Sprite);
      if (sprite) sprite.color = earthTint(Math.max(0, (depth * PIECE) / PITCH));
    }
  }

  private work() {
    this.workerDown.play("skill");
    this.workerDown.queue("loop", { loop: true });
    for (const [gear, angle] of [
      [this.leftGear, TURN],
      [this.rightGear, -TURN],
    ] as const) {
      tweens.stopTarget(gear);
      gear.angle = 0;
      tween(gear).by(SCROLL, { angle }).start();
    }
  }
}
