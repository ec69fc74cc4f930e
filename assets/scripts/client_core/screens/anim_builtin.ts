import type { EaseName } from "#engine/easing";
import { game } from "#engine/game";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { type Tween, tween } from "#engine/tween";
import { Align } from "#engine/widgets/align";
import { Animation } from "#engine/widgets/animation";
import { Opacity } from "#engine/widgets/opacity";

/** Animation that is running on a node; empty if there is none. */
export interface AnimInfo {
  tween?: Tween<Node>;
  animation?: Animation;
  /** Tag of the tween. */
  tag?: string;
  /** State of the node after the animation. */
  target?: Partial<Node>;
}

export interface AnimOptions {
  callback?(): void;
  /** Whether to play the closing animation instead of the opening one. */
  reverse?: boolean;
  /** Position of the node at rest. */
  originPos?: Point;
  [name: string]: unknown;
}

/** Animates the node, and calls `complete` once at the end. */
export type AnimFunc = (node: Node, complete: () => void, reverse: boolean, options: AnimOptions) => AnimInfo;

function move(node: Node, seconds: number, target: Partial<Node>, easing: EaseName, complete: () => void) {
  return { target, tween: tween(node).to(seconds, target, { easing }).call(complete).start() };
}

/**
 * Returns an animation that slides a node in from outside the screen, or out if reversed. The distance is
 * given in screen widths and heights.
 */
function slide(across: number, up: number): AnimFunc {
  return (node, complete, reverse, { originPos = { x: 0, y: node.y } }) => {
    const away = {
      x: originPos.x + across * game.visibleSize.width,
      y: originPos.y + up * game.visibleSize.height,
    };
    if (reverse) return move(node, 0.2, { position: away }, "expoIn", complete);
    node.position = away;
    return move(node, 0.3, { position: originPos }, "expoOut", complete);
  };
}

/** Animations by key. Modules add theirs with `addAnimFunc` of `AnimLib`. */
export const AnimFuncs: Record<string, AnimFunc> = {
  fadeIn(node, complete, reverse) {
    if (!node.getComponent(Opacity)) node.addComponent(Opacity);
    if (reverse) return move(node, 0.2, { opacity: 1 }, "linear", complete);
    node.opacity = 1;
    return move(node, 0.3, { opacity: 255 }, "linear", complete);
  },

  screenBottomInto: slide(0, -1),
  screenTopInto: slide(0, 1),
  screenRightInto: slide(1, 0),
  screenLeftInto: slide(-1, 0),

  scaleOut(node, complete, reverse) {
    if (reverse) return move(node, 0.2, { scale: 0 }, "linear", complete);
    const align = () => node.getComponent(Align)?.updateAlignment();
    align();
    node.scale = 0;
    return move(node, 0.4, { scale: 1 }, "backOut", () => {
      // Align again, because the phone may have been rotated in the meantime.
      align();
      complete();
    });
  },

  /** Plays the node's own clips: the first one to open, the second one to close. */
  default(node, complete, reverse) {
    const animation = node.getComponent(Animation);
    const clip = animation?.clips[reverse ? 1 : 0];
    if (!animation || !clip) {
      complete();
      return {};
    }
    node.once("finished", complete);
    animation.play(clip.name);
    return { animation };
  },

  none(_node, complete) {
    complete();
    return {};
  },
};
