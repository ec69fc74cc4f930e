import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { PopUp } from "#scripts/global/windows/pop_up";

const NEXT_TEXT = "i18n_474";
const DONE_TEXT = "i18n_27";

/** Explains the mine on two pages. */
@component("mine_help_window")
export class MineHelpWindow extends PopUp {
  static readonly resPath = "prefab/hall/mine/mine_help_window";

  override animType = AnimationType.None;

  @ncg({ list: ["window.page1", "window.page2"], type: "Node" }) pages: Node[];
  @ncg("window.next:but.face.label:lab") nextLabel: Label;

  override onShow() {
    this.showPage(0);
  }

  private showPage(shown: number) {
    for (const [page, node] of this.pages.entries()) node.active = page === shown;
    this.nextLabel.text = shown === this.pages.length - 1 ? DONE_TEXT : NEXT_TEXT;
  }

  @ccg("window.next:but")
  onClickNext() {
    const next = this.pages.findIndex(({ active }) => active) + 1;
    if (next < this.pages.length) this.showPage(next);
    else this.close();
  }
}
