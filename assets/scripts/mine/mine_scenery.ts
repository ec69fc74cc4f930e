import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { tween, tweens } from "#engine/tween";
import type { Skeleton } from "#engine/widgets/skeleton";
import { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { BLOCK_STEP, SCROLL_SECONDS } from "./mine_grid";
import { getSoilTint } from "./mine_look";

/** Height of a piece of the background. */
const PIECE_HEIGHT = 488;
const PIECE_PATHS = ["1", "2", "3", "4", "5", "6", "7", "8", "9"].map((name) => `move_bg.${name}`);
/** Index of the piece in the middle of the view. */
const MIDDLE_PIECE_INDEX = 4;
const FULL_TURN_DEGREES = 360;

/** Scenery that moves when the player gets deeper: the soil, and the gears with their workers. */
@component("mine_scenery")
export class MineScenery extends BaseComponent {
  @ncg("move_bg") background: Node;
  @ncg({ list: PIECE_PATHS, type: "Node" }) pieces: Node[];
  @ncg("depth.left_gear") leftGear: Node;
  @ncg("depth.right_gear") rightGear: Node;
  @ncg({ path: "worker_down", type: "Skeleton" }) workerDown: Skeleton;
  @ncg("touch_block") touchBlock: Node;

  override onLoad() {
    super.onLoad();
    // Ignore touches while the view moves. Players who dig fast keep tapping, and would hit something that
    // they didn't aim at.
    const ignore = ({ touch }: TouchEvent) => {
      touch.isIgnored = true;
    };
    this.touchBlock.on(NodeEvent.touchStart, ignore, this);
  }

  moveTo(y: number, rows: number) {
    tweens.stopTarget(this.background);
    this.touchBlock.active = true;
    tween(this.background)
      .to(rows > 0 ? SCROLL_SECONDS : 0, { y })
      .call(() => this.arrangePieces(y))
      .start();
    if (rows > 0) this.animateWorkers();
  }

  /** Moves the nine pieces of the background along with the view, however deep it gets. */
  private arrangePieces(y: number) {
    this.touchBlock.active = false;
    const above = Math.ceil(y / PIECE_HEIGHT);
    for (const [index, piece] of this.pieces.entries()) {
      const depth = above + index - MIDDLE_PIECE_INDEX;
      piece.setPosition(0, -PIECE_HEIGHT * depth);
      // Hide pieces above the ground, where there is only sky.
      piece.active = depth >= 0;
      const sprite = piece.getComponent(Sprite);
      if (sprite) sprite.color = getSoilTint(Math.max(0, (depth * PIECE_HEIGHT) / BLOCK_STEP));
    }
  }

  private animateWorkers() {
    this.workerDown.play("skill");
    this.workerDown.queue("loop", { loop: true });
    for (const [gear, angle] of [
      [this.leftGear, FULL_TURN_DEGREES],
      [this.rightGear, -FULL_TURN_DEGREES],
    ] as const) {
      tweens.stopTarget(gear);
      gear.angle = 0;
      tween(gear).by(SCROLL_SECONDS, { angle }).start();
    }
  }
}
