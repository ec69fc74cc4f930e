import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { TextWindow } from "#scripts/global/windows/text_window";

interface ServerQuestion {
  title?: string;
  content?: string;
  showCancel?: boolean;
  /** Whether touches behind the window are blocked. */
  showBlock?: boolean;
  okCallback?: () => void;
}

/**
 * Asks for confirmation before the player switches to another server, or tells them that the game has to
 * restart after the switch.
 */
@component("server_confirm_window")
export class ServerConfirmWindow extends TextWindow {
  static readonly resPath = "prefab/launch/server_confirm_window";

  override animType = AnimationType.Scale;

  @ncg("block") block: Node;
  @ncg({ path: "window.left:but", type: "Node" }) cancel: Node;
  @ncg({ path: "window.right:but", type: "Node" }) confirm: Node;

  override onShow({ title, content, showCancel = true, showBlock = false }: ServerQuestion = {}) {
    this.showText(title, content);
    this.block.active = showBlock;
    this.cancel.active = showCancel;
    this.confirm.x = showCancel ? -this.cancel.x : 0;
  }

  @ccg("window.left:but")
  onClickCancel() {
    this.close();
  }

  @ccg("window.right:but")
  onClickConfirm() {
    const { okCallback } = (this.showParam ?? {}) as ServerQuestion;
    this.close();
    okCallback?.();
  }
}
