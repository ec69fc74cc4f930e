import type { NodeData } from "#engine/prefab";
import { node, part } from "#kit/build";
import { table } from "#kit/windows";

/** A row of a list, for three gloops. */
export const gloopRow = (name: string) =>
  node(name, {
    width: 688,
    height: 200,
    components: [part("Layout", { type: "row", spacing: 14, alignX: "left" })],
  });

/**
 * A list between two margins, for rows of gloops (`gloopRow`) or other rows of the same width. It is wider
 * than its rows, because parts of them extend beyond their edges.
 */
export const gloopList = (
  name: "list" | "common_table_view",
  cell: NodeData,
  margins: { top: number; bottom: number },
  spacing = 12,
) =>
  table(name, cell, {
    width: 720,
    height: 400,
    components: [part("Align", margins)],
    // Leave space at the end, because the hall's open tab extends over it.
    values: { spacing, PaddingUp: 14, PaddingDown: 28 },
  });

export default () => gloopRow("personal_role_cell");
