import { type NodeData, Prefab } from "#engine/prefab";
import { node, part } from "#kit/build";
import { fill } from "#kit/windows";

/** A row of three gloops of a list. */
export const gloopRow = (name: string) =>
  node(name, {
    width: 688,
    height: 200,
    components: [part("Layout", { type: "row", spacing: 14, alignX: "left" })],
  });

/** A list of such rows between two margins. It is wider than they are, for what stands out of the cards. */
export function gloopList(cell: NodeData, margins: { top: number; bottom: number }, spacing = 12) {
  const size = { width: 720, height: 400 };
  // The hall's open tab stands out over the end of a page.
  const padding = { PaddingUp: 14, PaddingDown: 28 };
  const values = { content: { $ref: "view/content" }, vertical: true, spacing, ...padding };
  return node(
    "list",
    {
      ...size,
      components: [
        part("common_table_view", { ...values, cellItemPrefab: new Prefab(cell) }),
        part("Align", margins),
      ],
    },
    [
      node("view", { ...size, components: [part("Mask"), fill()] }, [
        node("content", { ...size, anchorY: 1, y: size.height / 2 }),
      ]),
    ],
  );
}

export default () => gloopRow("personal_role_cell");
