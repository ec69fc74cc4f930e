import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, type NodeOptions, nineSlice, node, part, sprite } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { inner, panel, type RibbonColor, ribbon } from "#kit/panels";
import { textStyles } from "#kit/text";

/** A window whose nodes are siblings of its panel, not children. */
export const guildWindow = (
  name: string,
  title: string,
  {
    width,
    height,
    color,
    close = "close",
  }: { width: number; height: number; color?: RibbonColor; close?: string },
  children: NodeData[],
) =>
  node(name, DESIGN_SIZE, [
    panel("panel", { width, height }),
    ribbon("ribbon", title, { width: Math.min(460, width - 120), y: height / 2 + 2, color }),
    ...children,
    roundButton(close, "close", { x: width / 2 - 22, y: height / 2 - 22 }),
  ]);

/** The guild's emblem. */
export const guildIcon = (name: string, options: NodeOptions & { width: number }) =>
  sprite(name, "images/hall/guild/icon1", { ...options, height: options.width });

/** A guild's level, as a tag below its emblem. */
export const levelTag = (options: NodeOptions) =>
  nineSlice("level", "images/kit/level_tag", { width: 60, height: 32, ...options }, [
    label("text:lab", "", textStyles.brightTiny, { width: 50, height: 26 }),
  ]);

/** How players can join the guild: two lines, each with an arrow on both sides. */
export const joiningChoice = (name: string, options: NodeOptions & { width: number }) => {
  const { width } = options;
  const line = (id: string, text: string, value: string, y: number) => [
    label(`${id}_caption`, text, "quiet", { y: y + 48, width: width - 40, height: 30 }),
    inner(`${id}_back`, { y, width: width - 150, height: 62 }),
    label(value, "", "strong", { y, width: width - 180, height: 44 }),
    roundButton(`join_${id}_left`, "back", { x: 36 - width / 2, y, width: 60 }),
    roundButton(`join_${id}_right`, "next", { x: width / 2 - 36, y, width: 60 }),
  ];
  return node(name, { ...options, height: 250 }, [
    ...line("type", "i18n_31710024", "type:lab", 42),
    ...line("con", "i18n_31710031", "con:lab", -84),
  ]);
};

/** An emblem to choose. */
export const iconCell = (name = "item", options: NodeOptions = {}) =>
  node(name, { width: 150, height: 150, components: [pressable()], ...options }, [
    inner("back", { width: 142, height: 142 }),
    nineSlice("chosen", "images/kit/chosen", { width: 150, height: 150, active: false }),
    guildIcon("icon:spr", { width: 112 }),
  ]);

export const iconGrid = (options: NodeOptions) =>
  node("list", options, [
    node("content", {
      width: 500,
      height: 330,
      components: [part("Layout", { type: "grid", columns: 3, spacing: 16 })],
    }),
  ]);
