import type { Point, Rect } from "../geometry";
import { collectElementsById, parseNumbers, parseSvg, type SvgElement } from "../svg";
import { measureBounds } from "./svg_bounds";

/**
 * Facial expression that a part shows. Only one part with eyes and one with a mouth are visible at a time.
 */
export interface FaceLook {
  kind: "eyes" | "mouth";
  /** "" is the default expression. Others are "blink", "fierce", "hurt", "out", "shout", "ouch". */
  expression: string;
}

/** A part of a figure. Positions are in the figure's coordinates, with y pointing up. */
export interface Part {
  readonly id: string;
  /** Point around which the part rotates. */
  readonly joint: Point;
  /** Index of the part that this one is attached to, or -1. */
  readonly parent: number;
  readonly face?: FaceLook;
  /** If set, the part is only visible while one of these animations plays. */
  readonly animation?: readonly string[];
  /** Only visible while an animation moves this part. */
  readonly hidden: boolean;
  /** Bounding box; undefined for a part that only carries others. */
  readonly box?: Rect;
  readonly art: SvgElement;
}

/** A figure made of parts, ordered from back to front. Its origin is the point that the game positions. */
export class Figure {
  /** 1 if the figure looks to the right, -1 if it looks to the left. */
  readonly facing: 1 | -1;
  /** Indexes of the parts, sorted so that each comes after the part that it is attached to. */
  readonly parentFirstOrder: readonly number[];

  constructor(
    readonly path: string,
    readonly parts: readonly Part[],
    /** Animations named in the file. Other names can be played as well. */
    readonly animations: readonly string[],
    /** The origin in the file's coordinates. */
    readonly origin: Point,
    readonly art: SvgElement,
  ) {
    const body = this.findPart("body");
    const eyes = this.findPart("eyes");
    this.facing = body && eyes && eyes.joint.x < body.joint.x ? -1 : 1;
    this.parentFirstOrder = sortParentsFirst(parts);
  }

  /** Returns a part by name. "rider" is the seat of a mount. */
  findPart(id: string): Part | undefined {
    return this.parts.find((part) => part.id === id);
  }
}

const FACE_PATTERN = /^(eyes|mouth)(?:_([a-z]+))?(?:_\d+)?$/;

/** Parses the file of a figure into parts and joints. In the file y points down, everywhere else up. */
export function parseFigure(text: string, path = ""): Figure {
  const root = parseSvg(text);
  const elementsById = collectElementsById(root);
  const [x = 0, y = 0] = parseNumbers(root.attributes["data-anchor"]);
  const groups = root.children.filter((child) => child.tag === "g" && child.attributes.id);
  const partIndexes = new Map(groups.map((group, index) => [group.attributes.id, index]));
  const parts = groups.map((group): Part => {
    const { id, display, "data-joint": joint, "data-parent": parent } = group.attributes;
    const [jointX = 0, jointY = 0] = parseNumbers(joint);
    const [, kind, expression = ""] = FACE_PATTERN.exec(id) ?? [];
    const bounds = measureBounds(group, elementsById);
    const animation = group.attributes["data-animation"]?.split(" ");
    return {
      id,
      joint: { x: jointX - x, y: y - jointY },
      parent: partIndexes.get(parent) ?? -1,
      face: kind ? { kind: kind as FaceLook["kind"], expression } : undefined,
      animation,
      hidden: display === "none" && !kind && !animation,
      box: bounds && { ...bounds, x: bounds.x - x, y: y - bounds.y - bounds.height },
      art: group,
    };
  });
  const animations = (root.attributes["data-animations"] ?? "").split(" ").filter(Boolean);
  return new Figure(path, parts, animations, { x, y }, root);
}

function sortParentsFirst(parts: readonly Part[]): number[] {
  const order: number[] = [];
  const add = (index: number, depth = 0) => {
    if (index < 0 || order.includes(index) || depth > parts.length) return;
    add(parts[index].parent, depth + 1);
    if (!order.includes(index)) order.push(index);
  };
  parts.forEach((_, index) => {
    add(index);
  });
  return order;
}
