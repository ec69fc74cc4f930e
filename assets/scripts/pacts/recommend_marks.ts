import type { Node } from "#engine/node";
import { Contract } from "./gamedata_contract";

/** Shows how strongly the page recommends the property, as a number of marks. */
export function showRecommendation(row: Node, page: number, attr: string | undefined) {
  const count = Contract.getRecommendProps(page).find(({ name }) => name === attr)?.value ?? 0;
  for (const [index, mark] of row.children.entries()) mark.active = index < count;
}
