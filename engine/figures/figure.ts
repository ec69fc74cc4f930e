import type { Point, Rect } from "../geometry";
import { elementsById, numbersIn, readSvg, type SvgElement } from "../svg";
import { boundsOf } from "./svg_bounds";

/** Faces are swapped: of the parts that show eyes, or a mouth, one is seen at a time. */
export interface FaceLook {
  kind: "eyes" | "mouth";
  /** "" is the usual look, others are "blink", "fierce", "hurt", "out", "shout", "ouch". */
  look: string;
}

/** A part of a figure. Places are those of the figure, y up. */
export interface Part {
  readonly id: string;
  /** The point that it turns around. */
  readonly joint: Point;
  /** Place of the part that carries it, or -1. */
  readonly parent: number;
  readonly face?: FaceLook;
  /** Shown only while one of these animations plays. */
  readonly animation?: readonly string[];
  /** Shown only where an animation asks for it. */
  readonly hidden: boolean;
  /** What it covers; nothing for a part that only carries others. */
  readonly box?: Rect;
  readonly art: SvgElement;
}

/** A figure as a set of parts, back to front. Its origin is the point that the game places. */
export class Figure {
  /** 1 looks to the right, -1 to the left. */
  readonly facing: 1 | -1;
  /** Places of the parts with each one after the part that carries it. */
  readonly order: readonly number[];

  constructor(
    readonly path: string,
    readonly parts: readonly Part[],
    /** What the file names; any other name can be played as well. */
    readonly animations: readonly string[],
    /** The origin in the coordinates of the file. */
    readonly origin: Point,
    readonly art: SvgElement,
  ) {
    const body = this.part("body");
    const eyes = this.part("eyes");
    this.facing = body && eyes && eyes.joint.x < body.joint.x ? -1 : 1;
    this.order = carriersFirst(parts);
  }

  /** A part by name: "rider" is the seat of a mount. */
  part(id: string): Part | undefined {
    return this.parts.find((part) => part.id === id);
  }
}

const faces = /^(eyes|mouth)(?:_([a-z]+))?(?:_\d+)?$/;

/** Turns the file of a figure into parts and joints; the file counts downwards, everything else upwards. */
export function readFigure(text: string, path = ""): Figure {
  const root = readSvg(text);
  const ids = elementsById(root);
  const [x = 0, y = 0] = numbersIn(root.attributes["data-anchor"]);
  const groups = root.children.filter((child) => child.tag === "g" && child.attributes.id);
  const places = new Map(groups.map((group, place) => [group.attributes.id, place]));
  const parts = groups.map((group): Part => {
    const { id, display, "data-joint": joint, "data-parent": parent } = group.attributes;
    const [jointX = 0, jointY = 0] = numbersIn(joint);
    const [, kind, look = ""] = faces.exec(id) ?? [];
    const covered = boundsOf(group, ids);
    const animation = group.attributes["data-animation"]?.split(" ");
    return {
      id,
      joint: { x: jointX - x, y: y - jointY },
      parent: places.get(parent) ?? -1,
      face: kind ? { kind: kind as FaceLook["kind"], look } : undefined,
      animation,
      hidden: display === "none" && !kind && !animation,
      box: covered && { ...covered, x: covered.x - x, y: y - covered.y - covered.height },
      art: group,
    };
  });
  const animations = (root.attributes["data-animations"] ?? "").split(" ").filter(Boolean);
  return new Figure(path, parts, animations, { x, y }, root);
}

function carriersFirst(parts: readonly Part[]): number[] {
  const order: number[] = [];
  const add = (place: number, depth = 0) => {
    if (place < 0 || order.includes(place) || depth > parts.length) return;
    add(parts[place].parent, depth + 1);
    if (!order.includes(place)) order.push(place);
  };
  parts.forEach((_, place) => {
    add(place);
  });
  return order;
}
