import type { ComponentData, NodeData } from "#engine/prefab";
import { DESIGN_SIZE, node } from "#kit/build";
import { fill, fillScreen } from "#kit/windows";

/** Height of the bar with the icons of the event's parts. */
export const TAB_BAR_HEIGHT = 148;
/** Height of the row with time and currencies, above the tab bar. */
export const CURRENCY_ROW_HEIGHT = 78;
export const HEADER_HEIGHT = 112;

/**
 * Size of a page in the festival's main window on the smallest screen. On taller screens, the page is higher.
 */
export const MIN_PAGE_SIZE = {
  width: DESIGN_SIZE.width,
  height: DESIGN_SIZE.height - HEADER_HEIGHT - CURRENCY_ROW_HEIGHT - TAB_BAR_HEIGHT,
};

/** A node over the whole screen of the festival's main window. */
export const layer = (name: string, children: NodeData[] = []) =>
  node(name, { ...DESIGN_SIZE, components: [fill()] }, children);

/** The root of a page in the festival's main window. */
export const partPage = (name: string, children: NodeData[], components: ComponentData[] = []) =>
  node(name, { ...MIN_PAGE_SIZE, components: [fill(), ...components] }, children);

export const hubRoot = (name: string, children: NodeData[]) =>
  node(name, { ...DESIGN_SIZE, components: [fillScreen()] }, children);
