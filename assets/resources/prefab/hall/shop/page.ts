import { type NodeData, Prefab } from "#engine/prefab";
import { type NodeOptions, node, type Place, part } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { ribbon } from "#kit/panels";
import { scrollArea } from "#kit/windows";
import { ROW } from "./cards";

/** What the shop leaves for a page. */
const PAGE = { width: 720, height: 880 };
/** Between a page and the bar of the hall. */
const BELOW = 48;
const BANNER = { width: 720, height: 84 };

/** The title, and beside it the legal notice where the law asks for one. */
export const banner = (title: string, children: NodeData[] = [], options: NodeOptions = {}) =>
  node("banner", { top: -22, ...BANNER, ...options }, [
    ribbon("ribbon", title, { width: 420, height: 76, color: "orange", size: 36 }),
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
  name: string,
  head: NodeData,
  values: Record<string, unknown>,
  list: (place: Place) => NodeData,
  others: NodeData[] = [],
): NodeData {
  const height = PAGE.height - (head.height ?? 0) + 22 + BELOW;
  return node(name, { ...PAGE, components: [part(name, values)] }, [
    ...others,
    list({ bottom: -BELOW, width: ROW + 20, height }),
    head,
  ]);
}

/** A page whose cells are of several kinds, each by the name of its component. */
export const cellPage = (name: string, head: NodeData, cells: NodeData[]) =>
  shopPage(
    name,
    head,
    { cells: Object.fromEntries(cells.map((cell) => [cell.name, new Prefab(cell)])) },
    (place) => scrollArea("list", { ...place, components: [part("scroll_component")] }),
  );
