import type { NodeData } from "#engine/prefab";
import {
  DESIGN_SIZE,
  KIT_FOLDER,
  label,
  type NodeOptions,
  nineSlice,
  node,
  part,
  type SpriteOptions,
  sprite,
} from "./build";
import { outlined } from "./text";

/** A cream panel with a wooden border. */
export function panel(name: string, options: SpriteOptions, children: NodeData[] = []) {
  return nineSlice(name, `${KIT_FOLDER}panel`, options, children);
}

/**
 * A panel at the bottom of the screen, as high as `height`, or up to `top` below the upper edge. With
 * `left: 0, right: 0` it also fills wider screens.
 */
export function bottomSheet(name: string, options: SpriteOptions, children: NodeData[] = []) {
  const { top = 0, height = DESIGN_SIZE.height - top } = options;
  const defaults = { bottom: 0, pinned: true, width: DESIGN_SIZE.width, height };
  return nineSlice(name, `${KIT_FOLDER}sheet`, { ...defaults, ...options }, children);
}

export type InnerTone = "plain" | "peach" | "rose" | "sky" | "sand" | "leaf" | "violet";

/** An area recessed into a panel. */
export function inner(
  name: string,
  options: SpriteOptions & { tone?: InnerTone },
  children: NodeData[] = [],
) {
  const { tone = "plain", ...rest } = options;
  return nineSlice(
    name,
    tone === "plain" ? `${KIT_FOLDER}inner` : `${KIT_FOLDER}inner_${tone}`,
    rest,
    children,
  );
}

/** A raised row of a list. */
export function row(name: string, options: SpriteOptions, children: NodeData[] = []) {
  return nineSlice(name, `${KIT_FOLDER}row`, options, children);
}

/** A panel with an outline, for single elements on an image. */
export function card(name: string, options: SpriteOptions, children: NodeData[] = []) {
  return nineSlice(name, `${KIT_FOLDER}card`, options, children);
}

export type RibbonColor = "red" | "blue" | "green" | "purple" | "orange";

/** The ribbon with the title. `name` is the ribbon's node, `labelName` that of its text. */
export function ribbon(
  name: string,
  title: string,
  options: NodeOptions & { color?: RibbonColor; size?: number; labelName?: string } = {},
) {
  const { color = "red", size = 42, labelName = "title:lab", width = 400, height = 80, ...rest } = options;
  return nineSlice(name, `${KIT_FOLDER}ribbon_${color}`, { ...rest, width, height }, [
    label(labelName, title, outlined(size), { width: width - 130, height: height - 16, y: 4 }),
  ]);
}

/** A small ribbon at the left edge of something, as long as its text. */
export function tagRibbon(
  name: string,
  text: string,
  options: { left: number; top: number; color?: RibbonColor; labelName?: string },
) {
  const { left, top, color = "red", labelName = "text:lab" } = options;
  const components = [
    part("Sprite", { frame: `${KIT_FOLDER}ribbon_${color}`, mode: "sliced" }),
    part("Layout", { fits: true, padding: [38, 0, 38, 8] }),
  ];
  return node(name, { left, top, height: 50, components }, [label(labelName, text, "brightSmall")]);
}

/** A badge at the corner of something. Screens show or hide it. */
export function badge(name: string, options: NodeOptions = {}) {
  return sprite(name, `${KIT_FOLDER}badge_new`, { width: 40, height: 40, ...options });
}

/** Marks something that the player has never had before. */
export function newTag(name: string, options: NodeOptions = {}) {
  return nineSlice(name, `${KIT_FOLDER}level_tag`, { width: 70, height: 30, ...options }, [
    label("text:lab", "i18n_31130002", outlined(20), { y: 1, width: 64, height: 26 }),
  ]);
}

/** A dark background for texts on an image. */
export function plate(name: string, options: SpriteOptions, children: NodeData[] = []) {
  return nineSlice(name, `${KIT_FOLDER}dark`, options, children);
}

/** Takes the touches of a whole area, so that nothing behind it reacts. */
export function blocker(name: string, options: NodeOptions) {
  return node(name, { ...options, components: [part("InputBlocker"), ...(options.components ?? [])] });
}
