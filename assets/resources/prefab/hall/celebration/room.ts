import type { ComponentData, NodeData } from "#engine/prefab";
import { node, SCREEN } from "#kit/build";
import { fill, fillScreen } from "#kit/windows";

/** The bar with the icons of the parts, and the row with time and currencies over it. */
export const BAR = 148;
export const FOOT = 78;
export const HEAD = 112;

/** What the hub leaves to a page, on the smallest screen. On longer ones it is higher. */
export const ROOM = { width: SCREEN.width, height: SCREEN.height - HEAD - FOOT - BAR };

/** A node over the whole screen of the hub. */
export const layer = (name: string, children: NodeData[] = []) =>
  node(name, { ...SCREEN, components: [fill()] }, children);

/** The root of a page in the hub. */
export const partPage = (name: string, children: NodeData[], components: ComponentData[] = []) =>
  node(name, { ...ROOM, components: [fill(), ...components] }, children);

export const hubRoot = (name: string, children: NodeData[]) =>
  node(name, { ...SCREEN, components: [fillScreen()] }, children);
