import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";

/** The legal notice of the shop, on two pages. */
@component("japan_privacy_window")
export class JapanPrivacyWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/set_up/japan_privacy_window";

  override mask = 204;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.tabs", type: "ToggleContainer" }) tabs: ToggleContainer;
  @ncg({ list: "window.page[1-2]" }) pages: Node[];

  override onShow() {
    this.showPage();
  }

  @ccg([1, 2].map((tab) => ({ node: `window.tabs.Toggle${tab}`, check: true })))
  showPage() {
    this.pages.forEach((page, place) => {
      page.active = place === this.tabs.index;
    });
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
