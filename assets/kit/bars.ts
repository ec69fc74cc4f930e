import { type NodeData, ref } from "#engine/prefab";
import { KIT_FOLDER, label, type NodeOptions, nineSlice, node, part, sprite } from "./build";
import type { ButtonColor } from "./buttons";
import { outlined, textStyles } from "./text";

/** A progress bar: a trough with a colored filling. Its root node has the component "ProgressBar". */
export function bar(
  name: string,
  options: NodeOptions & { color?: ButtonColor; text?: string; labelName?: string; progress?: number },
  children: NodeData[] = [],
): NodeData {
  const {
    width = 240,
    height = 40,
    color = "yellow",
    text,
    labelName = "text:lab",
    progress = 0.5,
  } = options;
  const {
    components = [],
    color: _color,
    text: _text,
    labelName: _labelName,
    progress: _progress,
    ...nodeOptions
  } = options;
  const length = width - 12;
  const filling = nineSlice("filling", `${KIT_FOLDER}fill_${color}`, {
    x: -length / 2,
    anchorX: 0,
    width: length,
    height: height - 12,
  });
  const textNodes =
    text === undefined
      ? []
      : [label(labelName, text, outlined(Math.round(height * 0.58)), { width: width - 24, height })];
  return nineSlice(
    name,
    `${KIT_FOLDER}bar`,
    {
      ...nodeOptions,
      width,
      height,
      components: [
        part("ProgressBar", { bar: ref("filling", "Sprite"), totalLength: length, progress }),
        ...components,
      ],
    },
    [filling, ...textNodes, ...children],
  );
}

/** A dark capsule with an icon and an amount, and a plus if `hasPlus` is set. */
export function pill(
  name: string,
  icon: string,
  text: string,
  options: NodeOptions & { hasPlus?: boolean; labelName?: string; iconName?: string } = {},
): NodeData {
  const {
    width = 176,
    height = 46,
    hasPlus = false,
    labelName = "count:lab",
    iconName = "icon:spr",
    ...nodeOptions
  } = options;
  return nineSlice(name, `${KIT_FOLDER}pill`, { ...nodeOptions, width, height }, [
    sprite(iconName, icon, { left: -8, width: 52, height: 52 }),
    label(labelName, text, textStyles.gold, {
      x: hasPlus ? 2 : 14,
      width: width - (hasPlus ? 92 : 62),
      height: height - 8,
      color: "#ffffff",
    }),
    ...(hasPlus ? [sprite("add", `${KIT_FOLDER}plus`, { right: -2, width: 40, height: 40 })] : []),
  ]);
}

/**
 * The player's amount of an item, set by "common_item_view". Without `itemId`, the screen specifies the item.
 */
export function counter(
  name: string,
  options: NodeOptions & { itemId?: number; hasPlus?: boolean } = {},
): NodeData {
  const { itemId, components = [], ...nodeOptions } = options;
  return pill(name, itemId ? `images/item/item_${itemId}` : "", "0", {
    ...nodeOptions,
    iconName: "spr_item",
    labelName: "num",
    components: [part("common_item_view", itemId ? { itemId } : undefined), ...components],
  });
}

/** Remaining time, next to a clock icon. */
export function countdown(
  name: string,
  text: string,
  options: NodeOptions & { labelName?: string } = {},
  children: NodeData[] = [],
): NodeData {
  const { width = 176, height = 38, labelName = "time:lab", ...nodeOptions } = options;
  return nineSlice(name, `${KIT_FOLDER}pill`, { ...nodeOptions, width, height }, [
    sprite("clock", "images/icon/clock", { left: -2, width: 40, height: 40 }),
    label(labelName, text, textStyles.brightSmall, { x: 15, width: width - 58, height: height - 6 }),
    ...children,
  ]);
}

/** An input field. */
export function field(
  name: string,
  hint: string,
  options: NodeOptions & { maxLength?: number; values?: Record<string, unknown> } = {},
): NodeData {
  const {
    width = 336,
    height = 66,
    maxLength: maxCharacters = 40,
    values,
    components = [],
    ...nodeOptions
  } = options;
  return nineSlice(
    name,
    `${KIT_FOLDER}field`,
    {
      ...nodeOptions,
      width,
      height,
      components: [
        part("EditBox", {
          label: ref("text:lab", "Label"),
          hintLabel: ref("hint:lab", "Label"),
          hint,
          maxLength: maxCharacters,
          ...values,
        }),
        ...components,
      ],
    },
    [
      label("hint:lab", hint, textStyles.quiet, { width: width - 44, height: height - 16, align: "left" }),
      label("text:lab", "", textStyles.text, { width: width - 44, height: height - 16, align: "left" }),
    ],
  );
}

/** A row of stars. Screens replace their images with "images/star/star_<n>". */
export function stars(name: string, count: number, options: NodeOptions & { size?: number } = {}): NodeData {
  const { size = 40, ...nodeOptions } = options;
  const step = size * 0.95;
  return node(name, { width: step * count, height: size, ...nodeOptions }, [
    ...Array.from({ length: count }, (_, i) =>
      sprite(`star${i + 1}:spr`, "images/star/star_0", {
        x: (i - (count - 1) / 2) * step,
        width: size,
        height: size,
      }),
    ),
  ]);
}
