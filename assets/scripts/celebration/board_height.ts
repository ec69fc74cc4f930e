import { game } from "#engine/game";
import { type Node, NodeEvent } from "#engine/node";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

/** Fits a page's panel and its list to the screen's height. The panel is taller than the list by `rims`. */
export function fitBoard(page: Node, board: Node, list: CommonTableView, rims: number) {
  const stretch = () => {
    board.height = 0.494 * game.visibleSize.height + 47.68;
    list.node.height = board.height - rims;
    if (list.content?.parent) list.content.parent.height = list.node.height;
  };
  page.on(NodeEvent.size, stretch);
  stretch();
}
