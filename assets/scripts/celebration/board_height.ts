import { game } from "#engine/game";
import { type Node, NodeEvent } from "#engine/node";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

/**
 * Keeps the board of a page, and the list on it, as high as the screen allows. `rims` is what the list leaves free of
 * the board.
 */
export function fitBoard(page: Node, board: Node, list: CommonTableView, rims: number) {
  const stretch = () => {
    board.height = 0.494 * game.view.height + 47.68;
    list.node.height = board.height - rims;
    if (list.content?.parent) list.content.parent.height = list.node.height;
  };
  page.on(NodeEvent.size, stretch);
  stretch();
}
