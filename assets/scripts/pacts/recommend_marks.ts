import type { Node } from "#engine/node";
import { Contract } from "./gamedata_contract";

/** Shows as many marks as the page recommends the property with. */
export function showMarks(row: Node, page: number, attr: string | undefined) {
  const count = Contract.getRecommendProps(page).find(({ name }) => name === attr)?.value ?? 0;
  for (const [index, mark] of row.children.entries()) mark.active = index < count;
}
