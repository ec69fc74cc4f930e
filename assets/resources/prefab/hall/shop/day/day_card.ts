import type { NodeData } from "#engine/prefab";
import type { NodeOptions } from "#kit/build";
import { button } from "#kit/buttons";
import { badge } from "#kit/panels";
import { productCard, ROW } from "../cards";

const SMALL = { width: (ROW - 10) / 2, height: 272, indent: 0, isNarrow: true };
const LARGE = { width: ROW, height: 190, indent: 22, isNarrow: false };

/** An offer that takes half a row, or a whole one. */
export function dayCard(name: string, isSmall: boolean, place: NodeOptions = {}): NodeData {
  const free = button("free:but", "green", "i18n_325", {
    right: 16,
    bottom: isSmall ? 16 : 22,
    width: 156,
    height: 80,
    fixed: [badge("redpoint", { x: 68, y: 30, width: 34, height: 34 })],
  });
  return { ...productCard(name, isSmall ? SMALL : LARGE, [], [free]), ...place };
}
