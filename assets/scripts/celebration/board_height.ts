import { game } from "#engine/game";
import { type Node, NodeEvent } from "#engine/node";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

/**
 * Fits a page's panel and the list in it to the screen's height. The list is `listMargins` lower than the
 * panel.
 */
export function fitBoard(page: Node, board: Node, list: CommonTableView, listMargins: number) {
  const resize = () => {
    // On the smallest screen, this is the panel's height in the prefab. Taller screens give the panel about
    // half of their additional height.
    board.height = 0.494 * game.visibleSize.height + 47.68;
    list.node.height = board.height - listMargins;
    if (list.content?.parent) list.content.parent.height = list.node.height;
  };
  page.on(NodeEvent.size, resize);
  resize();
}
