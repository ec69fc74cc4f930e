import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, node, part, SCREEN, type SpriteOptions, sliced, sprite } from "./build";
import { outlined } from "./text";

const KIT = "images/kit/";

/** The cream board with its wooden rim. */
export function panel(name: string, options: SpriteOptions, children: NodeData[] = []) {
  return sliced(name, `${KIT}panel`, options, children);
}

/**
 * A board on the lower edge of the screen: as high as `height` says, or up to `top` below the upper edge. With
 * `left: 0, right: 0` it also fills screens that are wider.
 */
export function sheet(name: string, options: SpriteOptions, children: NodeData[] = []) {
  const { top = 0, height = SCREEN.height - top } = options;
  const place = { bottom: 0, stays: true, width: SCREEN.width, height };
  return sliced(name, `${KIT}sheet`, { ...place, ...options }, children);
}

export type InnerTone = "plain" | "peach" | "rose" | "sky" | "sand" | "leaf" | "violet";

/** A field let into a panel. */
export function inner(
  name: string,
  options: SpriteOptions & { tone?: InnerTone },
  children: NodeData[] = [],
) {
  const { tone = "plain", ...rest } = options;
  return sliced(name, tone === "plain" ? `${KIT}inner` : `${KIT}inner_${tone}`, rest, children);
}

/** A raised line of a list. */
export function row(name: string, options: SpriteOptions, children: NodeData[] = []) {
  return sliced(name, `${KIT}row`, options, children);
}

/** A board with an outline, for things that stand alone on a picture. */
export function card(name: string, options: SpriteOptions, children: NodeData[] = []) {
  return sliced(name, `${KIT}card`, options, children);
}

export type RibbonColor = "red" | "blue" | "green" | "purple" | "orange";

/** The title's ribbon; `name` is the ribbon's node, `labelName` that of the text on it. */
export function ribbon(
  name: string,
  title: string,
  options: NodeOptions & { color?: RibbonColor; size?: number; labelName?: string } = {},
) {
  const { color = "red", size = 42, labelName = "title:lab", width = 400, height = 80, ...rest } = options;
  return sliced(name, `${KIT}ribbon_${color}`, { ...rest, width, height }, [
    label(labelName, title, outlined(size), { width: width - 130, height: height - 16, y: 4 }),
  ]);
}

/** A small ribbon on something's left edge, as long as its words. */
export function tagRibbon(
  name: string,
  words: string,
  place: { left: number; top: number; color?: RibbonColor; labelName?: string },
) {
  const { left, top, color = "red", labelName = "text:lab" } = place;
  const components = [
    part("Sprite", { frame: `${KIT}ribbon_${color}`, mode: "sliced" }),
    part("Layout", { fits: true, padding: [38, 0, 38, 8] }),
  ];
  return node(name, { left, top, height: 50, components }, [label(labelName, words, "brightSmall")]);
}

/** A red number or sign at the corner of something; screens switch it. */
export function badge(name: string, options: NodeOptions = {}) {
  return sprite(name, `${KIT}badge_new`, { width: 40, height: 40, ...options });
}

/** Says that the player has never had this before. */
export function newTag(name: string, options: NodeOptions = {}) {
  return sliced(name, `${KIT}level_tag`, { width: 70, height: 30, ...options }, [
    label("text:lab", "i18n_31130002", outlined(20), { y: 1, width: 64, height: 26 }),
  ]);
}

/** A dark plate behind words that stand on a picture. */
export function plate(name: string, options: SpriteOptions, children: NodeData[] = []) {
  return sliced(name, `${KIT}dark`, options, children);
}

/** Takes the touches of a whole area, so that nothing behind it moves. */
export function blocker(name: string, options: NodeOptions) {
  return node(name, { ...options, components: [part("InputBlocker"), ...(options.components ?? [])] });
}
