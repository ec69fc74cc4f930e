import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { ShowParam } from "#scripts/client_core/screens/base_view";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

interface InputOptions extends ShowParam {
  title?: string;
  confirmTitle?: string;
  cancelTitle?: string;
}

/** Asks a tester for a text. The code that opened the window receives it when the window closes. */
@component("debug_input_window")
export class DebugInputWindow extends BaseWindow {
  static readonly resPath = "debug/debug_input_window";

  override mask = 20;
  override animType = AnimationType.ScreenTopInto;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.title:lab") title: Label;
  @ncg("window.input:edi") input: EditBox;
  @ncg("window.cancel:but.face.label:lab") cancelCaption: Label;
  @ncg("window.confirm:but.face.label:lab") confirmCaption: Label;

  override onShow({ title, confirmTitle, cancelTitle }: InputOptions = {}) {
    const texts: [Label, unknown][] = [
      [this.title, title],
      [this.confirmCaption, confirmTitle],
      [this.cancelCaption, cancelTitle],
    ];
    for (const [label, text] of texts) if (typeof text === "string") label.text = text;
  }

  @ccg("window.cancel:but")
  onClickCancel() {
    this.close();
  }

  @ccg("window.confirm:but")
  onClickConfirm() {
    if (this.input.text) this.close(this.input.text);
    else UIUtils.showTip("请重新输入....");
  }
}

export { DebugInputWindow as default };
