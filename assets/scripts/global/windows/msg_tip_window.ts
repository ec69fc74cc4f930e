import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { TextWindow } from "./text_window";

/** Shows an explanation. A touch outside closes the window. */
@component("msg_tip_window")
export class MsgTipWindow extends TextWindow {
  static readonly resPath: string = "prefab/common/msg_tip_window";

  override clickHide = true;

  override onShow({ title, content }: { title?: string; content?: string } = {}) {
    this.showText(title, content);
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
