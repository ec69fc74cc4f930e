import type { Color } from "#engine/color";
import type { ComponentName } from "#engine/component";
import type { ComponentData, NodeData } from "#engine/prefab";
import type { AlignX, AlignY, Overflow, TextStyle } from "#engine/widgets/label";
import type { SpriteMode } from "#engine/widgets/sprite";
import { type TextStyleName, textStyles } from "./text";

/** Size for which screens are designed. Real screens are taller or wider. */
export const DESIGN_SIZE = { width: 720, height: 1280 };
/** Folder of the kit's images, to put before their names. */
export const KIT_FOLDER = "images/kit/";

/**
 * Position of a node: `x` and `y` from its parent's anchor point, which by default is the center, with y
 * pointing up. Or the distances of its edges from the parent's edges. `left` with `right` (or `top` with
 * `bottom`) stretches it.
 */
export interface Placement {
  x?: number;
  y?: number;
  left?: number;
  right?: number;
  top?: number;
  bottom?: number;
  width?: number;
  height?: number;
}

export interface NodeOptions extends Placement {
  /**
   * Whether the node keeps its distances from the parent's edges if the parent gets larger than in the
   * prefab, as screens do on other phones: see `Align`.
   */
  pinned?: boolean;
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

/** A node whose distances from its parent's edges haven't been applied yet. */
type UnplacedNode = NodeData & { margins?: Placement };

/** Types of the components' values, by component name. Each component adds an entry in its own file. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the components
export interface ComponentValues {}

type Values<Type> = Type extends keyof ComponentValues
  ? ComponentValues[Type] & Record<string, unknown>
  : Record<string, unknown>;

/** Returns the data of a component, to be listed in the `components` of a node. */
export function part<Type extends ComponentName>(type: Type, values?: Values<Type>): ComponentData {
  return { type, values };
}

/** Returns the data of a node. Converts the distances of its children from its edges to positions. */
export function node(name: string, options: NodeOptions = {}, children: NodeData[] = []): NodeData {
  const { left, right, top, bottom, pinned, scale, ...rest } = options;
  const data: UnplacedNode = { name, ...rest };
  if (scale !== undefined) {
    data.scaleX ??= scale;
    data.scaleY = scale;
  }
  if (left !== undefined || right !== undefined || top !== undefined || bottom !== undefined)
    data.margins = { left, right, top, bottom };
  if (pinned) data.components = [...(data.components ?? []), part("Align", { ...data.margins })];
  if (children.length > 0) data.children = children.map((child) => placeInParent(child, data));
  return data;
}

/** Turns distances from edges into a position, now that the parent's size is known. */
function placeInParent(child: UnplacedNode, parent: NodeData): NodeData {
  const { margins, ...data } = child;
  if (!margins) return data;
  const { width, height } = data;
  const horizontal = placeOnAxis(
    margins.left,
    margins.right,
    parent.width ?? 0,
    parent.anchorX ?? 0.5,
    data.width,
  );
  const vertical = placeOnAxis(
    margins.bottom,
    margins.top,
    parent.height ?? 0,
    parent.anchorY ?? 0.5,
    data.height,
  );
  if (horizontal) {
    data.x = horizontal.at + (data.x ?? 0);
    data.anchorX = horizontal.anchor ?? data.anchorX;
    data.width = horizontal.size ?? data.width;
  }
  if (vertical) {
    data.y = vertical.at + (data.y ?? 0);
    data.anchorY = vertical.anchor ?? data.anchorY;
    data.height = vertical.size ?? data.height;
  }
  // Fail, because the children's distances were calculated for the old size.
  if (data.children && (data.width !== width || data.height !== height))
    throw new Error(`"${child.name}" has children: give it its size of ${data.width} x ${data.height}`);
  return data;
}

/** Returns position, size and anchor along one axis. Undefined if no distance from an edge is given. */
function placeOnAxis(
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
  // Let a text, which determines its own size, grow away from the edge that it is attached to.
  if (near !== undefined) return size ? { at: start + near + size / 2 } : { at: start + near, anchor: 0 };
  if (far !== undefined)
    return size ? { at: start + length - far - size / 2 } : { at: start + length - far, anchor: 1 };
  return undefined;
}

export interface LabelOptions extends NodeOptions {
  color?: Color;
  /** By default, left if only the left edge is given, otherwise centered. */
  align?: AlignX;
  alignY?: AlignY;
  /** By default, a text with a width shrinks to fit. */
  overflow?: Overflow;
  /** Whether the text has no frame, and may extend beyond its box a little: see `Label`. */
  overhangs?: boolean;
  lineHeight?: number;
}

/** A text. Without a width, the node takes the size of the text. */
export function label(
  name: string,
  text: string,
  styleOrName: TextStyleName | TextStyle,
  options: LabelOptions = {},
): NodeData {
  const { color, align, alignY, overflow, overhangs, lineHeight, components = [], ...rest } = options;
  const hasWidth = rest.width !== undefined || (rest.left !== undefined && rest.right !== undefined);
  const style = typeof styleOrName === "string" ? textStyles[styleOrName] : styleOrName;
  if (hasWidth && rest.height === undefined) rest.height = style.size * 1.3;
  const values: Record<string, unknown> = { style, overflow: overflow ?? (hasWidth ? "shrink" : "none") };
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
  gray?: boolean;
}

/** An image. Without a size, the node takes the size of the image. */
export function sprite(
  name: string,
  path: string,
  options: SpriteOptions = {},
  children: NodeData[] = [],
): NodeData {
  const { mode, color, gray, components = [], ...rest } = options;
  const values: Record<string, unknown> = { frame: path || undefined };
  const hasWidth = rest.width !== undefined || (rest.left !== undefined && rest.right !== undefined);
  if (!hasWidth) values.takesFrameSize = true;
  if (mode) values.mode = mode;
  if (color) values.color = color;
  if (gray) values.gray = true;
  return node(name, { ...rest, components: [part("Sprite", values), ...components] }, children);
}

/** A nine-slice image, whose borders keep their size when it is stretched. */
export function nineSlice(
  name: string,
  path: string,
  options: SpriteOptions,
  children: NodeData[] = [],
): NodeData {
  return sprite(name, path, { mode: "sliced", ...options }, children);
}

export interface SkeletonOptions extends NodeOptions {
  /** Animation to play in a loop. */
  animation?: string;
  speed?: number;
}

/** A figure, with its feet at the node's position. Without a path, the screen sets one. */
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
  /** Width at which lines are broken. */
  maxWidth?: number;
  lineHeight?: number;
  align?: AlignX;
}

/** A text with several styles, which the screen sets. The node takes its size. */
export function richText(
  name: string,
  styleOrName: TextStyleName | TextStyle,
  options: RichTextOptions = {},
): NodeData {
  const { maxWidth, lineHeight, align, components = [], ...rest } = options;
  const values: Record<string, unknown> = {
    style: typeof styleOrName === "string" ? textStyles[styleOrName] : styleOrName,
  };
  if (maxWidth) values.maxWidth = maxWidth;
  if (lineHeight) values.lineHeight = lineHeight;
  if (align) values.alignX = align;
  return node(name, { ...rest, components: [part("RichText", values), ...components] });
}
