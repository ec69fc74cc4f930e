import type { NodeData } from "#engine/prefab";
import { countdown } from "#kit/bars";
import { DESIGN_SIZE, label, nineSlice, node } from "#kit/build";
import { fill, table } from "#kit/windows";

/** Distance from the upper edge to the panel with the list. */
export const PANEL_TOP = 566;
const LIST_SIZE = { width: 692, height: DESIGN_SIZE.height - PANEL_TOP - 44 };

/** The speech bubble of the gloop that works in the factory. */
const speech = (lines: string[]): NodeData =>
  nineSlice("speech", "images/kit/bubble", { x: 150, top: 128, width: 372, height: 100 }, [
    ...lines.map((text, index) =>
      label(`text${index + 1}`, text, index === 0 ? "strong" : "label", {
        y: lines.length > 1 ? 16 - 32 * index : 0,
        width: 336,
        height: lines.length > 1 ? 32 : 62,
        lineHeight: 25,
      }),
    ),
  ]);

/** A page of the factory: a speech bubble over the working factory, and a list below. */
export const factoryPage = (
  name: string,
  lines: string[],
  cell: NodeData,
  spacing: number,
  extraNodes: NodeData[] = [],
) =>
  node(name, { ...DESIGN_SIZE, components: [fill()] }, [
    node("TOP", { top: 0, pinned: true, width: 720, height: PANEL_TOP }, [
      speech(lines),
      countdown("time", "", { x: -246, top: 124, width: 192, height: 46, labelName: "txt:lab" }),
      ...extraNodes,
    ]),
    node("BTM", { ...LIST_SIZE, top: PANEL_TOP + 22, bottom: 22, pinned: true }, [
      table("common_table_view", cell, {
        ...LIST_SIZE,
        components: [fill()],
        values: { spacing, PaddingUp: spacing, PaddingDown: 10 },
      }),
    ]),
  ]);
