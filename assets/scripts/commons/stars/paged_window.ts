import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import type { Toggle } from "#engine/widgets/toggle";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GF } from "#scripts/global/definitions/global_functions";

/** A window with tabs. Each page loads when first selected, and is kept until the window closes. */
export abstract class PagedWindow extends BaseWindow {
  override mask = 204;

  protected abstract readonly pageNames: readonly ComponentName[];
  abstract toggles: Toggle[];
  abstract contentView: Node;
  protected selected = 0;
  protected readonly pages: (Node | undefined)[] = [];

  protected showPage(index: number) {
    this.selected = index;
    this.toggles[index].setQuietly(true);
    for (const [slot, page] of this.pages.entries()) if (page) page.active = slot === index;
    if (this.pages[index]) this.onPageShown(index, this.pages[index]);
    else
      GF.addView(this.pageNames[index], this.contentView, undefined, (page) => this.storePage(index, page));
  }

  /** Called each time a tab is selected, once its page has loaded. */
  protected onPageShown(_index: number, _page: Node) {}

  private storePage(index: number, page: Node) {
    if (!this.isAlive) return;
    // Discard the page if it was requested twice, because the player switched tabs while it was loading.
    if (this.pages[index]) return page.destroy();
    this.pages[index] = page;
    page.active = index === this.selected;
    if (page.active) this.onPageShown(index, page);
  }
}
