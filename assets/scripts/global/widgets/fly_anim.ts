import { Component, component } from "#engine/component";
import type { Point } from "#engine/geometry";
import { Node } from "#engine/node";
import { tween } from "#engine/tween";
import { Relax } from "#scripts/client_core/modules/relax";
import { GF } from "#scripts/global/definitions/global_functions";

/** Appearance of flying icons. */
export enum FlyAnimType {
  Small = 0,
  /** Larger icons that scatter further. */
  Big = 1,
  /** Icons of medium size. */
  Concrete = 3,
}

/** Size of an icon, and how far it scatters before it flies. */
const iconStyles: Record<number, { size: number; scatter: number }> = {
  [FlyAnimType.Small]: { size: 56, scatter: 60 },
  [FlyAnimType.Big]: { size: 96, scatter: 120 },
  [FlyAnimType.Concrete]: { size: 76, scatter: 60 },
};

/** Seconds between two icons. Many icons follow each other faster. */
const INTERVAL_SECONDS = 0.04;
/** Maximum number of seconds until the last icon starts. */
const MAX_START_SECONDS = 0.6;
/** Curvature of an icon's path, as a share of its length. */
const BEND_SHARE = 0.2;

interface Flight {
  parent: Node;
  type: number;
  itemId: number;
  count: number;
  from: Point;
  to: Point;
  scale: number;
  onFinished?: () => void;
}

const flights = Relax.getRelax("doFlyAnim", startFlight, 1);

/** Makes icons of an item fly across the screen, from where it was obtained to where it is counted. */
@component("fly_anim")
export class FlyAnim extends Component {
  /** Makes icons fly from one position to another. Both are in world coordinates. */
  playWithScale(
    type: number,
    itemId: number,
    count: number,
    from: Point,
    to: Point,
    scale = 1,
    _unused?: unknown,
    onFinished?: () => void,
  ) {
    flights.addTask({ parent: this.node, type, itemId, count, from, to, scale, onFinished });
  }
}

function startFlight({ parent, type, itemId, count, from, to, scale, onFinished }: Flight) {
  if (!parent.isValid) return false;
  const { size, scatter } = iconStyles[type] ?? iconStyles[FlyAnimType.Small];
  const interval = Math.min(INTERVAL_SECONDS, MAX_START_SECONDS / count);
  const begin = parent.toLocal(from.x, from.y);
  const end = parent.toLocal(to.x, to.y);
  let flyingCount = count;
  const land = (icon: Node) => {
    icon.destroy();
    if (--flyingCount === 0) onFinished?.();
  };
  for (let i = 0; i < count; i++) {
    const icon = parent.addChild(new Node("fly_item"));
    icon.layer = parent.layer;
    icon.setSize(size, size);
    GF.setTexture(icon.addComponent("Sprite").node, GF.getLocalItemPath(itemId));
    // Several icons scatter around the position; a single one starts exactly there.
    const angle = (i / count) * Math.PI * 2 + Math.random();
    const distance = count > 1 ? scatter * scale * (0.5 + Math.random() / 2) : 0;
    const scatterPoint = { x: begin.x + Math.cos(angle) * distance, y: begin.y + Math.sin(angle) * distance };
    icon.position = begin;
    icon.scale = 0;
    tween(icon)
      .delay(i * interval)
      .to(0.12, { scale: 1.2 * scale, position: scatterPoint }, { easing: "quadOut" })
      .to(0.08, { scale })
      .delay(0.1)
      .to(
        0.45,
        { position: (progress: number) => pointOnArc(scatterPoint, end, progress) },
        { easing: "cubicIn" },
      )
      .call(() => land(icon))
      .start();
  }
  if (count <= 0) onFinished?.();
  return true;
}

function pointOnArc(from: Point, to: Point, progress: number): Point {
  const bend = Math.sin(progress * Math.PI) * BEND_SHARE;
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  return { x: from.x + dx * progress - dy * bend, y: from.y + dy * progress + dx * bend };
}
