import type { ComponentName } from "#engine/component";
import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, nineSlice, node, part } from "#kit/build";
import { payable } from "#kit/buttons";
import { outlined } from "#kit/text";
import { fill, table } from "#kit/windows";

/** Size of a tab's page, on a screen of normal height. */
export const PAGE_SIZE = { width: 692, height: 656 };

/** A tab's page, which fills the available space. */
export const passPage = (name: ComponentName, children: NodeData[]) =>
  node(name, { ...PAGE_SIZE, components: [part(name), fill()] }, children);

/** A list that grows with its page. */
export const pageList = (cell: NodeData, top: number, spacing: number): NodeData =>
  table("common_table_view", cell, {
    left: 0,
    right: 0,
    top,
    bottom: 0,
    pinned: true,
    width: PAGE_SIZE.width,
    height: PAGE_SIZE.height - top,
    values: { spacing },
  });

/** Shows how much more a pass is worth than it costs, on the corner of its button. */
const rebate = (x: number, y: number) =>
  nineSlice("chaoji", "images/kit/ribbon_red", { x, y, width: 140, height: 38, active: false }, [
    label("rebates:lab", "", "brightTiny", { y: 3, width: 80, height: 26 }),
  ]);

/** A button that buys a pass, or that opens the window where it is sold. */
export const passButton = (
  name: string,
  options: NodeOptions & { width: number; height: number },
  texts: { name: string; text: string; size: number; y?: number }[],
): NodeData =>
  nineSlice(name, "images/kit/button_orange", { ...options, components: [payable()] }, [
    ...texts.map(({ name, text, size, y = 4 }) =>
      label(name, text, outlined(size), { y, width: options.width - 40, height: size * 1.3 }),
    ),
    rebate(options.width / 2 - 60, options.height / 2 + 8),
  ]);
