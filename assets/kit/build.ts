import type { Color } from "#engine/color";
import type { ComponentName } from "#engine/component";
import type { ComponentData, NodeData } from "#engine/prefab";
import type { AlignX, AlignY, Overflow, TextStyle } from "#engine/widgets/label";
import type { SpriteMode } from "#engine/widgets/sprite";
import { type TextLook, texts } from "./text";

/** The size for which screens are made. Real ones are longer or wider. */
export const SCREEN = { width: 720, height: 1280 };

/**
 * Where a node stands: `x` and `y` from its parent's middle, y up, or the distance of its edge from the
 * parent's edge. `left` with `right` (or `top` with `bottom`) stretch it.
 */
export interface Place {
  x?: number;
  y?: number;
  left?: number;
  right?: number;
  top?: number;
  bottom?: number;
  width?: number;
  height?: number;
}

export interface NodeOptions extends Place {
  /** Its edges hold it also where the parent is larger than in the prefab, as screens are: see `Align`. */
  stays?: boolean;
  active?: boolean;
  anchorX?: number;
  anchorY?: number;
  scale?: number;
  scaleX?: number;
  angle?: number;
  opacity?: number;
  layer?: number;
  components?: ComponentData[];
}

/** A node that still knows by which edges it wants to be held. */
type Placed = NodeData & { held?: Place };

/** What the types know of a component's values; it adds its line in its own file. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the components
export interface PartValues {}

type Values<Type> = Type extends keyof PartValues
  ? PartValues[Type] & Record<string, unknown>
  : Record<string, unknown>;

export function part<Type extends ComponentName>(type: Type, values?: Values<Type>): ComponentData {
  return { type, values };
}

export function node(name: string, options: NodeOptions = {}, children: NodeData[] = []): NodeData {
  const { left, right, top, bottom, stays, scale, ...rest } = options;
  const data: Placed = { name, ...rest };
  if (scale !== undefined) {
    data.scaleX ??= scale;
    data.scaleY = scale;
  }
  if (left !== undefined || right !== undefined || top !== undefined || bottom !== undefined)
    data.held = { left, right, top, bottom };
  if (stays) data.components = [...(data.components ?? []), part("Align", { ...data.held })];
  if (children.length > 0) data.children = children.map((child) => settle(child, data));
  return data;
}

/** Turns distances from edges into a place, now that the parent's size is known. */
function settle(child: Placed, parent: NodeData): NodeData {
  const { held, ...data } = child;
  if (!held) return data;
  const { width, height } = data;
  const across = along(held.left, held.right, parent.width ?? 0, parent.anchorX ?? 0.5, data.width);
  const up = along(held.bottom, held.top, parent.height ?? 0, parent.anchorY ?? 0.5, data.height);
  if (across) {
    data.x = across.at + (data.x ?? 0);
    data.anchorX = across.anchor ?? data.anchorX;
    data.width = across.size ?? data.width;
  }
  if (up) {
    data.y = up.at + (data.y ?? 0);
    data.anchorY = up.anchor ?? data.anchorY;
    data.height = up.size ?? data.height;
  }
  // Edges were counted for the old size of whatever stands inside.
  if (data.children && (data.width !== width || data.height !== height))
    throw new Error(`"${child.name}" has children: give it the size that its opposite edges leave it`);
  return data;
}

function along(
  near: number | undefined,
  far: number | undefined,
  length: number,
  anchor: number,
  size?: number,
) {
  const start = -anchor * length;
  if (near !== undefined && far !== undefined) {
    const stretched = length - near - far;
    return { at: start + near + stretched / 2, size: stretched };
  }
  // A node that finds its own size (a text) grows away from the edge that holds it.
  if (near !== undefined) return size ? { at: start + near + size / 2 } : { at: start + near, anchor: 0 };
  if (far !== undefined)
    return size ? { at: start + length - far - size / 2 } : { at: start + length - far, anchor: 1 };
  return undefined;
}

export interface LabelOptions extends NodeOptions {
  color?: Color;
  /** Left where the left edge holds the text, else in its middle. */
  align?: AlignX;
  alignY?: AlignY;
  /** With a width the text shrinks to fit, unless told otherwise. */
  overflow?: Overflow;
  /** Stands in the open, where no frame holds it. */
  overhangs?: boolean;
  lineHeight?: number;
}

/** A text. Without a width it is as wide as its words. */
export function label(
  name: string,
  text: string,
  look: TextLook | TextStyle,
  options: LabelOptions = {},
): NodeData {
  const { color, align, alignY, overflow, overhangs, lineHeight, components = [], ...rest } = options;
  const sized = rest.width !== undefined || (rest.left !== undefined && rest.right !== undefined);
  const style = typeof look === "string" ? texts[look] : look;
  if (sized && rest.height === undefined) rest.height = style.size * 1.3;
  const values: Record<string, unknown> = { style, overflow: overflow ?? (sized ? "shrink" : "none") };
  if (color) values.color = color;
  const side = align ?? (rest.left !== undefined && rest.right === undefined ? "left" : undefined);
  if (side) values.alignX = side;
  if (alignY) values.alignY = alignY;
  if (overhangs) values.overhangs = true;
  if (lineHeight) values.lineHeight = lineHeight;
  values.text = text;
  return node(name, { ...rest, components: [part("Label", values), ...components] });
}

export interface SpriteOptions extends NodeOptions {
  mode?: SpriteMode;
  color?: Color;
  grey?: boolean;
}

/** A picture. Without a size it has its own. */
export function sprite(
  name: string,
  path: string,
  options: SpriteOptions = {},
  children: NodeData[] = [],
): NodeData {
  const { mode, color, grey, components = [], ...rest } = options;
  const values: Record<string, unknown> = { frame: path || undefined };
  const sized = rest.width !== undefined || (rest.left !== undefined && rest.right !== undefined);
  if (!sized) values.ownSize = true;
  if (mode) values.mode = mode;
  if (color) values.color = color;
  if (grey) values.grey = true;
  return node(name, { ...rest, components: [part("Sprite", values), ...components] }, children);
}

/** A stretched piece of the kit. */
export function sliced(
  name: string,
  path: string,
  options: SpriteOptions,
  children: NodeData[] = [],
): NodeData {
  return sprite(name, path, { mode: "sliced", ...options }, children);
}

export interface SkeletonOptions extends NodeOptions {
  /** Plays in a loop. */
  animation?: string;
  speed?: number;
}

/** A figure, its feet at the node's own place. Without a path it is the screen that says which. */
export function skeleton(
  name: string,
  path: string,
  options: SkeletonOptions = {},
  children: NodeData[] = [],
): NodeData {
  const { animation, speed, components = [], ...rest } = options;
  const values: Record<string, unknown> = {};
  if (path) values.path = path;
  if (animation) values.animation = animation;
  if (speed) values.speed = speed;
  return node(name, { ...rest, components: [part("Skeleton", values), ...components] }, children);
}

export interface RichTextOptions extends NodeOptions {
  /** Longer lines break. */
  maxWidth?: number;
  lineHeight?: number;
  align?: AlignX;
}

/** A text of several looks, for the screen to write. It is as large as its words. */
export function richText(name: string, look: TextLook | TextStyle, options: RichTextOptions = {}): NodeData {
  const { maxWidth, lineHeight, align, components = [], ...rest } = options;
  const values: Record<string, unknown> = { style: typeof look === "string" ? texts[look] : look };
  if (maxWidth) values.maxWidth = maxWidth;
  if (lineHeight) values.lineHeight = lineHeight;
  if (align) values.alignX = align;
  return node(name, { ...rest, components: [part("RichText", values), ...components] });
}
