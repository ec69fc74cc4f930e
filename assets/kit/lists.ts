import { type NodeData, Prefab } from "#engine/prefab";
import type { NodeOptions } from "./build";
import { scrollArea } from "./windows";

/** A list of any length, which uses its cells again; their component is called like the cell. */
export function table(
  name: string,
  cell: NodeData,
  options: NodeOptions & { values?: Record<string, unknown> },
): NodeData {
  const { values, ...place } = options;
  const area = scrollArea(name, { ...place, values: { cellItemPrefab: new Prefab(cell), ...values } });
  const components = area.components?.map((part) =>
    part.type === "ScrollView" ? { ...part, type: "common_table_view" } : part,
  );
  return { ...area, components };
}
