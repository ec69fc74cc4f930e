import type { ComponentName } from "#engine/component";
import { type NodeData, Prefab } from "#engine/prefab";
import { type NodeOptions, node, part } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { ribbon } from "#kit/panels";
import { fill, scrollArea } from "#kit/windows";
import { ROW_WIDTH } from "./cards";

/** Size of a page of the shop. */
const PAGE = { width: 720, height: 880 };
/** Space between a page and the hall's bar. */
const BOTTOM_MARGIN = 48;
const BANNER = { width: 720, height: 84 };

/**
 * The top of a page: its title, and a button for the legal notice that some countries require. Without a
 * `title`, there is no ribbon.
 */
export const banner = (title: string, children: NodeData[] = [], options: NodeOptions = {}) =>
  node("banner", { ...BANNER, ...options, top: -22, pinned: true }, [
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
  head: NodeData,
  values: Record<string, unknown>,
  list: (options: NodeOptions) => NodeData,
  others: NodeData[] = [],
): NodeData {
  const top = (head.height ?? 0) - 22;
  const height = PAGE.height - top + BOTTOM_MARGIN;
  return node(name, { ...PAGE, components: [fill(), part(name, values)] }, [
    ...others,
    list({ top, bottom: -BOTTOM_MARGIN, pinned: true, width: ROW_WIDTH + 20, height }),
    head,
  ]);
}

/** A page whose list has several kinds of cells, each found by the name of its component. */
export const cellPage = (name: ComponentName, head: NodeData, cells: NodeData[]) =>
  shopPage(
    name,
    head,
    { cells: Object.fromEntries(cells.map((cell) => [cell.name, new Prefab(cell)])) },
    (options) =>
      scrollArea("list", {
        ...options,
        components: [...(options.components ?? []), part("scroll_component")],
      }),
  );
