import type { Node } from "#engine/node";
import { tween } from "#engine/tween";

type Clip = (node: Node, seconds: number, size: number) => void;

const repeatForever = (node: Node, part: ReturnType<typeof tween>) => tween(node).forever(part).start();

/** Animations of an effect's image. Some last as long as the effect, the others repeat until it ends. */
const clips: Readonly<Record<string, Clip>> = {
  pop: (node, seconds, size) => {
    node.setScale(size * 0.3);
    tween(node)
      .to(seconds * 0.4, { scale: size * 1.2 }, { easing: "backOut" })
      .to(seconds * 0.6, { opacity: 0 })
      .start();
  },
  burst: (node, seconds, size) => {
    node.setScale(size * 0.4);
    tween(node)
      .to(seconds, { scale: size * 1.6, opacity: 0 }, { easing: "quadOut" })
      .start();
  },
  shockwave: (node, seconds, size) => {
    node.setScale(size * 0.2, size * 0.1);
    tween(node)
      .to(seconds, { scaleX: size * 2.2, scaleY: size * 0.8, opacity: 0 }, { easing: "quadOut" })
      .start();
  },
  flash: (node, seconds) => {
    tween(node)
      .to(seconds / 4, { opacity: 90 })
      .to(seconds / 4, { opacity: 255 })
      .to(seconds / 2, { opacity: 0 })
      .start();
  },
  sweep: (node, seconds, size) => {
    node.angle = 50;
    node.setScale(size * 0.8);
    tween(node).to(seconds, { angle: -50, opacity: 60 }, { easing: "quadOut" }).start();
  },
  snap: (node, seconds, size) => {
    node.setScale(size, size * 1.6);
    tween(node)
      .to(seconds / 2, { scaleY: size * 0.6 }, { easing: "quadIn" })
      .to(seconds / 2, { opacity: 0 })
      .start();
  },
  grow: (node, seconds, size) => {
    node.setScale(size * 0.5);
    tween(node)
      .to(seconds, { scale: size * 1.3 })
      .start();
  },
  stretch: (node, seconds, size) => {
    node.setScale(size * 0.1, size * 0.6);
    tween(node)
      .to(seconds * 0.4, { scaleX: size * 1.4 }, { easing: "quadOut" })
      .to(seconds * 0.6, { opacity: 0 })
      .start();
  },
  swallow: (node, seconds, size) => {
    tween(node)
      .to(seconds, { scale: size * 0.2, angle: 360 }, { easing: "quadIn" })
      .start();
  },
  rise: (node, seconds) => {
    const duration = seconds || 0.7;
    const part = tween(node).set({ opacity: 255 }).by(duration, { y: 60 }).by(0, { y: -60 });
    if (seconds) tween(node).by(seconds, { y: 60, opacity: -200 }, { easing: "quadOut" }).start();
    else repeatForever(node, part);
  },
  spin: (node) => repeatForever(node, tween(node).by(0.5, { angle: -360 })),
  roll: (node) => repeatForever(node, tween(node).by(0.6, { angle: -360 })),
  sway: (node) => repeatForever(node, tween(node).to(0.2, { angle: 14 }).to(0.2, { angle: -14 })),
  shake: (node) => repeatForever(node, tween(node).by(0.05, { x: 5 }).by(0.1, { x: -10 }).by(0.05, { x: 5 })),
  flicker: (node, _seconds, size) =>
    repeatForever(
      node,
      tween(node)
        .to(0.08, { scale: size * 1.12 })
        .to(0.08, { scale: size }),
    ),
  pulse: (node, _seconds, size) =>
    repeatForever(
      node,
      tween(node)
        .to(0.4, { scale: size * 1.12 }, { easing: "sineInOut" })
        .to(0.4, { scale: size }, { easing: "sineInOut" }),
    ),
  bubble: (node, _seconds, size) =>
    repeatForever(
      node,
      tween(node)
        .to(0.3, { scaleY: size * 1.15 })
        .to(0.3, { scaleY: size * 0.9 }),
    ),
  drip: (node) => repeatForever(node, tween(node).by(0.4, { y: -18 }, { easing: "quadIn" }).by(0, { y: 18 })),
  /** Moves the image to and fro at the height of the forehead, so that the face stays visible. */
  orbit: (node) => {
    node.setPosition(-60, 52);
    repeatForever(
      node,
      tween(node).to(0.7, { x: 60 }, { easing: "sineInOut" }).to(0.7, { x: -60 }, { easing: "sineInOut" }),
    );
  },
};

export function playClip(name: string, node: Node, seconds: number, size: number) {
  clips[name]?.(node, seconds, size);
}
