import type { TableRow } from "#scripts/game_data/tables/table_rows";

type Row = Pick<TableRow<"ResearchConfigData">, "ID" | "ParentIds">;

export interface ResearchTree {
  /** Child IDs by parent ID. The root's parent is 0. */
  children: Map<number, number[]>;
  /** Node IDs by layer, starting with the root's. */
  layers: number[][];
}

/** Groups the nodes by their number of steps from the root. */
export function createResearchTree(rows: readonly Row[]): ResearchTree {
  const children = new Map<number, number[]>();
  for (const { ID, ParentIds } of rows)
    for (const parent of ParentIds) children.set(parent, [...(children.get(parent) ?? []), ID]);

  const layers: number[][] = [];
  let layer = [0];
  // No path is longer than the number of parents, so this also ends if the table contains a cycle.
  for (let rounds = children.size; rounds > 0; rounds--) {
    layer = [...new Set(layer.flatMap((id) => children.get(id) ?? []))];
    if (layer.length === 0) break;
    layers.push(layer);
  }
  return { children, layers };
}
