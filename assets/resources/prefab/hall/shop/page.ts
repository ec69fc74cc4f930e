import type { ComponentName } from "#engine/component";
import { type NodeData, Prefab } from "#engine/prefab";
import { type NodeOptions, node, part } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { ribbon } from "#kit/panels";
import { fill, scrollArea } from "#kit/windows";
import { ROW_WIDTH } from "./cards";

/** Size of a page of the shop. */
const PAGE_SIZE = { width: 720, height: 880 };
/** Space between a page and the hall's tab bar. */
const BOTTOM_MARGIN = 48;
const BANNER_SIZE = { width: 720, height: 84 };

/**
 * The top of a page: its title, and a button for the legal notice that some countries require. Without a
 * `title`, there is no ribbon.
 */
export const banner = (title: string, children: NodeData[] = [], options: NodeOptions = {}) =>
  node("banner", { ...BANNER_SIZE, ...options, top: -22, pinned: true }, [
    ...(title ? [ribbon("ribbon", title, { width: 420, height: 76, color: "orange", size: 36 })] : []),
    ...children,
    roundButton("japan_law", "info", {
      x: 318,
      width: 56,
      active: false,
      components: [part("japan_privacy_entrance")],
    }),
  ]);

/** A page of the shop: banner above, list below. */
export function shopPage(
  name: ComponentName,
  bannerNode: NodeData,
  values: Record<string, unknown>,
  list: (options: NodeOptions) => NodeData,
  background: NodeData[] = [],
): NodeData {
  const top = (bannerNode.height ?? 0) - 22;
  const height = PAGE_SIZE.height - top + BOTTOM_MARGIN;
  return node(name, { ...PAGE_SIZE, components: [fill(), part(name, values)] }, [
    ...background,
    list({ top, bottom: -BOTTOM_MARGIN, pinned: true, width: ROW_WIDTH + 20, height }),
    bannerNode,
  ]);
}

/** A page whose list has several kinds of cells, each found by the name of its component. */
export const cellPage = (name: ComponentName, bannerNode: NodeData, cells: NodeData[]) =>
  shopPage(
    name,
    bannerNode,
    { cells: Object.fromEntries(cells.map((cell) => [cell.name, new Prefab(cell)])) },
    (options) =>
      scrollArea("list", {
        ...options,
        components: [...(options.components ?? []), part("scroll_component")],
      }),
  );
