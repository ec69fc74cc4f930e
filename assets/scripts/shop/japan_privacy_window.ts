import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { PopUp } from "#scripts/global/windows/pop_up";

/** The legal notice of the shop, on two pages. */
@component("japan_privacy_window")
export class JapanPrivacyWindow extends PopUp {
  static readonly resPath = "prefab/hall/set_up/japan_privacy_window";

  override animType = AnimationType.None;

  @ncg({ path: "window.tabs", type: "ToggleContainer" }) tabs: ToggleContainer;
  @ncg({ list: "window.page[1-2]" }) pages: Node[];

  override onShow() {
    this.showPage();
  }

  @ccg([1, 2].map((tab) => ({ node: `window.tabs.Toggle${tab}`, check: true })))
  showPage() {
    this.pages.forEach((page, index) => {
      page.active = index === this.tabs.index;
    });
  }
}
