import type { Component, ComponentKey } from "#engine/component";
import type { Node } from "#engine/node";
import { GuideUtils } from "#scripts/commons/guide/guide_utils";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

interface GoodsCell extends Component {
  getItemID(): number;
}

/** Finds items in the rows of a list, for the tutorial to point at. */
export class GuideCells {
  private found: Node | undefined = undefined;

  constructor(
    private readonly list: CommonTableView,
    private readonly cell: ComponentKey<GoodsCell>,
  ) {}

  /** Item 0 stands for none. */
  find(itemId: number) {
    const { content } = this.list;
    const isWanted = (node: Node) => node.getComponent(this.cell)?.getItemID() === itemId;
    this.found = itemId && content ? GuideUtils.walkTwoLevel(content, isWanted) : undefined;
    return this.found;
  }

  /** Brings what was found last into view. */
  scrollTo() {
    if (this.found?.isValid) this.list.scrollToIndexItem(this.found.parent?.cellID ?? 0);
  }
}
