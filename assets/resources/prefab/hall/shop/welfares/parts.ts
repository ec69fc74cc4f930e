import type { ComponentName } from "#engine/component";
import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, node, type Placement, part } from "#kit/build";
import { type ButtonColor, button, roundButton } from "#kit/buttons";
import { badge, card, inner } from "#kit/panels";
import { fill, table } from "#kit/windows";

/** Size of each page within the welfare page. */
export const PAGE_SIZE = { width: 692, height: 990 };

/** A page as high as the screen allows. */
export const tallPage = (name: ComponentName, children: NodeData[]) =>
  node(name, { ...PAGE_SIZE, anchorY: 1, components: [part(name), fill()] }, children);

/** A list that fills the rest of a `tallPage`, from `top` down. */
export const restOfPage = (cell: () => NodeData, top: number) =>
  table("list", cell, {
    top,
    bottom: 0,
    pinned: true,
    width: PAGE_SIZE.width,
    height: PAGE_SIZE.height - top,
    values: { spacing: 8 },
  });

/** Items side by side, on a background of their own. */
export const rewardRow = (options: Placement & { width: number; height: number }): NodeData[] => [
  inner("shelf", { ...options, tone: "peach" }),
  node("rewards", {
    ...options,
    components: [part("Layout", { type: "row", spacing: 10, countsScale: true })],
  }),
];

/** A button with a badge at its corner. */
export const claimButton = (name: string, color: ButtonColor, options: NodeOptions & { width: number }) => {
  const corner = { x: options.width / 2 - 12, y: 30, width: 36, height: 36, active: false };
  return button(name, color, "i18n_201", { ...options, fixed: [badge("redpoint", corner)] });
};

/** The free gift that a page offers every day. */
export const freeGift = (options: Placement) =>
  card("free", { ...options, width: PAGE_SIZE.width, height: 150 }, [
    label("name:lab", "", "strong", { left: 26, width: 260, height: 64 }),
    ...rewardRow({ left: 300, width: 140, height: 122 }),
    claimButton("claim:but", "green", { right: 20, width: 190, height: 84 }),
  ]);

export const helpButton = (options: Placement) => roundButton("help:but", "info", { ...options, width: 58 });
