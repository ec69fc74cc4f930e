import type { TableRow } from "#scripts/game_data/tables/table_rows";

type Row = Pick<TableRow<"ResearchConfigData">, "ID" | "ParentIds">;

export interface ResearchTree {
  /** By parent; 0 is the parent of the root. */
  children: Map<number, number[]>;
  /** The root's layer comes first. */
  layers: number[][];
}

/** Orders the nodes by how many steps they are away from the root. */
export function growTree(rows: readonly Row[]): ResearchTree {
  const children = new Map<number, number[]>();
  for (const { ID, ParentIds } of rows)
    for (const parent of ParentIds) children.set(parent, [...(children.get(parent) ?? []), ID]);

  const layers: number[][] = [];
  let layer = [0];
  // No path is longer than there are parents: a table that runs in a circle comes to an end here.
  for (let rounds = children.size; rounds > 0; rounds--) {
    layer = [...new Set(layer.flatMap((id) => children.get(id) ?? []))];
    if (layer.length === 0) break;
    layers.push(layer);
  }
  return { children, layers };
}
