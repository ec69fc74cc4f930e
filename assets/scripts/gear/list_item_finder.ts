import type { Component, ComponentKey } from "#engine/component";
import type { Node } from "#engine/node";
import { GuideUtils } from "#scripts/commons/guide/guide_utils";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

interface ItemCell extends Component {
  getItemID(): number;
}

/** Finds items in the rows of a list, so that the tutorial can point at them. */
export class ListItemFinder {
  private lastFound: Node | undefined = undefined;

  constructor(
    private readonly list: CommonTableView,
    private readonly cellClass: ComponentKey<ItemCell>,
  ) {}

  /** Returns the node of an item in the list; undefined for item 0, and if no row shows the item. */
  find(itemId: number) {
    const { content } = this.list;
    const isWanted = (node: Node) => node.getComponent(this.cellClass)?.getItemID() === itemId;
    this.lastFound = itemId && content ? GuideUtils.walkTwoLevel(content, isWanted) : undefined;
    return this.lastFound;
  }

  /** Scrolls to the item that was found last. */
  scrollTo() {
    if (this.lastFound?.isValid) this.list.scrollToIndexItem(this.lastFound.parent?.cellID ?? 0);
  }
}
