import { component } from "#engine/component";
import type { RichText } from "#engine/widgets/rich_text";
import type { ScrollView } from "#engine/widgets/scroll_view";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { PopUp } from "#scripts/global/windows/pop_up";
import { copyDocument, getDocumentText } from "./privacy_documents";

/** The three documents that a player agrees to, with one tab each. */
@component("privacy_window")
export class PrivacyWindow extends PopUp {
  static readonly resPath = "prefab/hall/set_up/privacy_window";

  override mask = BACKDROP_OPACITY;

  @ncg({ path: "window.tabs", type: "ToggleContainer" }) tabs: ToggleContainer;
  @ncg("window.board.content:scroll") scroll: ScrollView;
  @ncg("window.board.content:scroll.view.text:ric") content: RichText;

  override onShow({ idx = 0 }: { idx?: number } = {}) {
    this.tabs.index = idx;
    this.showTab();
  }

  @ccg(["Toggle1", "Toggle2", "Toggle3"].map((name) => ({ node: `window.tabs.${name}`, check: true })))
  showTab() {
    this.content.text = getDocumentText(this.tabs.index);
    this.scroll.scrollToTop();
  }

  @ccg("window.copy:but")
  onClickCopy() {
    copyDocument(this.tabs.index);
  }
}
