import { component } from "#engine/component";
import { Node } from "#engine/node";
import type { PageView } from "#engine/widgets/page_view";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

interface Gallery {
  /** Scale of the figures. */
  scale: number;
  /** Vertical offset of the figures from the center. */
  y: number;
  entries: readonly number[];
  /** Draws a figure. Called when its page is opened. */
  draw(figure: Node, entry: number): void;
  /** Called when the player has swiped to another page. */
  onTurned(entry: number): void;
}

/** Figures to browse by swiping or with two arrows. Each is drawn only when its page is opened. */
@component("figure_pages")
export class FigurePages extends BaseComponent {
  @ncg("pageView:pag") pageView: PageView;
  @ncg("btn_prev") previousButton: Node;
  @ncg("btn_next") nextButton: Node;
  private gallery: Gallery = { scale: 1, y: 0, entries: [], draw() {}, onTurned() {} };
  private shownEntry = 0;

  override onLoad() {
    super.onLoad();
    this.pageView.node.on("page-turning", this.onPageTurning, this);
  }

  fill(gallery: Gallery) {
    this.gallery = gallery;
    this.pageView.content?.destroyAllChildren();
    for (const entry of gallery.entries) {
      const page = new Node(`page${entry}`);
      page.setSize(this.pageView.node.width, this.pageView.node.height);
      this.pageView.addPage(page);
    }
  }

  /** Turns to the entry and redraws it. */
  show(entry: number, seconds?: number) {
    const { entries } = this.gallery;
    const index = entries.indexOf(entry);
    this.shownEntry = entry;
    this.previousButton.active = index > 0;
    this.nextButton.active = index < entries.length - 1;
    if (index < 0) return;
    if (this.pageView.index === index) this.drawPage(index);
    else this.pageView.scrollToIndex(index, seconds);
  }

  /** Returns the entry this many pages away from the current one. */
  getNeighbor(step: number): number | undefined {
    const { entries } = this.gallery;
    return entries[entries.indexOf(this.shownEntry) + step];
  }

  private onPageTurning() {
    const { index } = this.pageView;
    const entry = this.gallery.entries[index];
    if (entry === undefined) return;
    if (entry === this.shownEntry) this.drawPage(index);
    else this.gallery.onTurned(entry);
  }

  private drawPage(index: number) {
    const page = this.pageView.pages[index];
    const { scale, y, entries, draw } = this.gallery;
    const figure = page.getChildByName("pageItem") ?? page.addChild(new Node("pageItem"));
    Object.assign(figure, { scale, y });
    draw(figure, entries[index]);
  }
}
