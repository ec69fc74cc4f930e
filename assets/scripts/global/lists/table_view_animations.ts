import type { EaseName } from "#engine/easing";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import { Align } from "#engine/widgets/align";
import { Opacity } from "#engine/widgets/opacity";
import type { AnimFunc } from "#scripts/client_core/screens/anim_builtin";

/**
 * Creates an animation with which a cell appears or disappears. `begin` sets the state from which it appears.
 * Only appearing can be delayed.
 */
function createAnimation(
  defaultSeconds: number,
  begin: (node: Node) => void,
  getTarget: (node: Node, reverse: boolean) => Partial<Node>,
  easings: [enter: EaseName, leave: EaseName] = ["linear", "linear"],
): AnimFunc {
  return (node, complete, reverse, { delay, duration }) => {
    const target = getTarget(node, reverse);
    const motion = tween(node);
    if (!reverse) {
      begin(node);
      motion.delay(Number(delay ?? 0));
    }
    motion.to(Number(duration ?? defaultSeconds), target, { easing: easings[reverse ? 1 : 0] });
    return { target, tween: motion.call(complete).start() };
  };
}

/**
 * Creates an animation that slides a cell in from outside the list. The distance is given in widths and
 * heights of the cell's parent.
 */
function createSlide(across: number, up: number, defaultSeconds: number): AnimFunc {
  const getOutsidePosition = ({ x, y, parent }: Node) => ({
    x: x + across * (parent?.width ?? 0),
    y: y + up * (parent?.height ?? 0),
  });
  const begin = (node: Node) => {
    node.position = getOutsidePosition(node);
  };
  const getTarget = (node: Node, reverse: boolean) => ({
    position: reverse ? getOutsidePosition(node) : node.position,
  });
  return createAnimation(defaultSeconds, begin, getTarget, ["expoOut", "expoIn"]);
}

/** Animations with which list cells appear or, with `reverse`, disappear. */
export const tableViewAnimations: Record<string, AnimFunc> = {
  tableViewScale: createAnimation(
    0.15,
    (node) => {
      node.getComponent(Align)?.updateAlignment();
      node.scale = 0;
    },
    (_node, reverse) => ({ scale: reverse ? 0 : 1 }),
  ),
  tableViewOpacity: createAnimation(
    0.2,
    (node) => {
      if (!node.getComponent(Opacity)) node.addComponent(Opacity);
      node.opacity = 0;
    },
    (_node, reverse) => ({ opacity: reverse ? 1 : 255 }),
  ),
  tableViewBottom: createSlide(0, -1, 0.15),
  tableViewTop: createSlide(0, 1, 0.2),
  tableViewRight: createSlide(1, 0, 0.2),
  tableViewLeft: createSlide(-1, 0, 0.2),
};
