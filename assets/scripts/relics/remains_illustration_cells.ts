import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { RemainsIllustrationItem } from "./remains_illustration_item";
import { RemainsIllustrationTitle } from "./remains_illustration_title";

interface Collection {
  /** Updates the layout of the cells. */
  updateScroll(): void;
}

const EXPANDED_HEIGHT = 660;
const COLLAPSED_HEIGHT = 70;
/** Distance between two types until `updateScroll` places them. */
const INITIAL_SPACING = 600;
/** Seconds between two items appearing. */
const INTERVAL_SECONDS = 0.015;

/** The four relics of a type, which can be collapsed. */
@component("remains_illustration_cells")
export class RemainsIllustrationCells extends BaseComponent {
  @ncg({ path: "title", comp: RemainsIllustrationTitle, type: RemainsIllustrationTitle })
  title: RemainsIllustrationTitle;
  @ncg("btn_up") upButton: Node;
  @ncg("btn_down") downButton: Node;
  @ncg({ list: "item[1-4]", comp: RemainsIllustrationItem, type: RemainsIllustrationItem })
  items: RemainsIllustrationItem[];
  private collection: Collection | undefined = undefined;

  updateView(position: number, relics: readonly number[], collection: Collection) {
    this.initParse();
    this.collection = collection;
    this.expand(true);
    for (const [index, item] of this.items.entries()) {
      item.clearData();
      this.scheduleOnce(() => item.initData(relics[index]), INTERVAL_SECONDS * index);
    }
    this.title.initData(position + 1);
    this.node.y = -INITIAL_SPACING * position;
  }

  @ccg("btn_down")
  onClickDown() {
    this.expand(true);
    this.collection?.updateScroll();
  }

  @ccg("btn_up")
  onClickUp() {
    this.expand(false);
    this.collection?.updateScroll();
  }

  private expand(isExpanded: boolean) {
    this.upButton.active = isExpanded;
    this.downButton.active = !isExpanded;
    for (const item of this.items) item.node.active = isExpanded;
    this.node.height = isExpanded ? EXPANDED_HEIGHT : COLLAPSED_HEIGHT;
  }
}
