import { component } from "../component";
import { type Node, NodeEvent } from "../node";
import { ScrollView } from "./scroll_view";

const TURN_SECONDS = 0.3;
/** Seconds for which a swipe is extrapolated, so that a quick, short one also turns the page. */
const SWIPE_LOOKAHEAD_SECONDS = 0.2;

/**
 * Shows one page at a time, centered in the view. The node emits "page-turning" when a swipe or code selects
 * another page, but not when the current page is removed. If code turns the page, the event only comes after
 * the call has returned.
 */
@component("PageView")
export class PageView extends ScrollView {
  override horizontal = true;
  override vertical = false;
  private _index = 0;
  private page: Node | undefined = undefined;
  private hasTurned = false;

  get pages(): readonly Node[] {
    return this.content?.children ?? [];
  }

  get index() {
    return this._index;
  }

  override get content() {
    return super.content;
  }

  override set content(value: Node | undefined) {
    super.content = value;
    value?.on(NodeEvent.childAdded, this.onResized, this);
    value?.on(NodeEvent.childRemoved, this.onResized, this);
  }

  addPage(page: Node, index?: number) {
    this.content?.addChild(page, index);
  }

  /** Removes a page. The others move up, and the current page stays unless it was the one removed. */
  removePage(page: Node) {
    if (this.pages.includes(page)) page.removeFromParent();
  }

  scrollToIndex(index: number, seconds = TURN_SECONDS) {
    this.selectPage(index);
    this.scrollToOffset(
      { x: this._index * this.viewSize.width, y: this._index * this.viewSize.height },
      seconds,
    );
  }

  override onEnable() {
    super.onEnable();
    this.onResized();
  }

  override update(seconds: number) {
    super.update(seconds);
    if (!this.hasTurned) return;
    this.hasTurned = false;
    this.node.emit("page-turning", this);
  }

  protected override onReleased() {
    const { width, height } = this.viewSize;
    const [axis, length] = this.horizontal ? [this.x, width] : [this.y, height];
    const ahead = Math.round((axis.offset + axis.speed * SWIPE_LOOKAHEAD_SECONDS) / length);
    this.selectPage(Math.max(this._index - 1, Math.min(this._index + 1, ahead)));
    axis.scrollTo(this._index * length, TURN_SECONDS);
  }

  /** Ignores the mouse wheel, because it would stop between two pages. */
  protected override onWheel() {}

  /** Arranges the pages in a row or column, and shows the current one. */
  protected override onResized() {
    const { content, pages } = this;
    if (!content) return;
    const { width, height } = this.viewSize;
    if (this.horizontal) content.setSize(width * pages.length, height);
    else content.setSize(width, height * pages.length);
    const { x, y } = content.box;
    pages.forEach((page, i) => {
      const left = x + (this.horizontal ? i * width : 0);
      const low = y + (this.horizontal ? 0 : (pages.length - 1 - i) * height);
      page.setPosition(
        left + width / 2 + (page.anchorX - 0.5) * page.width,
        low + height / 2 + (page.anchorY - 0.5) * page.height,
      );
    });
    const at = this.page ? pages.indexOf(this.page) : -1;
    this._index = at >= 0 ? at : Math.max(0, Math.min(this._index, pages.length - 1));
    this.page = pages[this._index];
    const [axis, length] = this.horizontal ? [this.x, width] : [this.y, height];
    axis.scrollTo(this._index * length, this.isScrolling ? TURN_SECONDS : 0);
  }

  private selectPage(index: number) {
    const clamped = Math.max(0, Math.min(this.pages.length - 1, index));
    if (clamped === this._index) return;
    this._index = clamped;
    this.page = this.pages[clamped];
    this.hasTurned = true;
  }
}
