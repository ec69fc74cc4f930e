import type { NodeData } from "#engine/prefab";
import type { NodeOptions } from "#kit/build";
import { button } from "#kit/buttons";
import { badge } from "#kit/panels";
import { productCard, ROW_WIDTH } from "../cards";

const SMALL_CARD_LAYOUT = { width: (ROW_WIDTH - 10) / 2, height: 272, indent: 0, isNarrow: true };
const LARGE_CARD_LAYOUT = { width: ROW_WIDTH, height: 190, indent: 22, isNarrow: false };

/** An offer that takes half a row, or a whole one. */
export function dayCard(name: string, isSmall: boolean, options: NodeOptions = {}): NodeData {
  const free = button("free:but", "green", "i18n_325", {
    right: 16,
    bottom: isSmall ? 16 : 22,
    width: 156,
    height: 80,
    fixed: [badge("redpoint", { x: 68, y: 30, width: 34, height: 34 })],
  });
  return { ...productCard(name, isSmall ? SMALL_CARD_LAYOUT : LARGE_CARD_LAYOUT, [], [free]), ...options };
}
