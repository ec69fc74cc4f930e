import type { ComponentData, NodeData } from "#engine/prefab";
import { node, SCREEN } from "#kit/build";
import { fill, fillScreen } from "#kit/windows";

/** Height of the bar with the icons of the event's parts. */
export const BAR = 148;
/** Height of the row above that bar, with time and currencies. */
export const FOOT = 78;
/** Height of the header. */
export const HEAD = 112;

/** Size of a page in the hub, on the smallest screen. On taller ones, it is higher. */
export const ROOM = { width: SCREEN.width, height: SCREEN.height - HEAD - FOOT - BAR };

/** A node over the whole screen of the hub. */
export const layer = (name: string, children: NodeData[] = []) =>
  node(name, { ...SCREEN, components: [fill()] }, children);

/** The root of a page in the hub. */
export const partPage = (name: string, children: NodeData[], components: ComponentData[] = []) =>
  node(name, { ...ROOM, components: [fill(), ...components] }, children);

export const hubRoot = (name: string, children: NodeData[]) =>
  node(name, { ...SCREEN, components: [fillScreen()] }, children);
