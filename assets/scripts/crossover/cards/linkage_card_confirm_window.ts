import type { Node } from "#engine/node";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";

/** Contents of a window. Missing parts stay hidden. */
interface WindowContent {
  title: string;
  text: string;
  /** Text of the button. */
  confirm?: string;
  hint?: string;
  /** A code that the player can copy. It is shown untranslated. */
  code?: string;
  hasAvatar?: boolean;
}

/**
 * Base of the small windows for card codes and invitations: a text, an input field or a code, and one button.
 */
export abstract class LinkageCardConfirmWindow extends BaseWindow {
  static readonly resPath: string = "prefab/hall/activity/linkage_card/linkage_card_confirm_window";
  static readonly nodeConfig: NodeConfig = {
    editEvents: [{ node: "windowNode.edit:edi", key: "editingReturn", handler: "onBtnCLick" }],
  };

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.headNode") headNode: Node;
  @ncg({ path: "windowNode.edit:edi", type: "EditBox" }) editBox: EditBox;
  @ncg("windowNode.title:lab") title: Label;
  @ncg("windowNode.confirm") confirmButton: Node;
  @ncg("windowNode.confirm.face.txt:lab") confirmText: Label;
  @ncg("windowNode.des:lab") textLabel: Label;
  @ncg("windowNode.code") codeRow: Node;
  @ncg("windowNode.code.code:lab") codeLabel: Label;

  /** Called when the button is tapped. */
  protected abstract clickConfirm(): unknown;

  @ccg("windowNode.confirm")
  onBtnCLick() {
    void this.clickConfirm();
  }

  @ccg("windowNode.btn_close:but")
  onCLickClose() {
    this.close();
  }

  @ccg("windowNode.code.copy_btn")
  onClickCopy() {
    core.Device.setClipboardData({ data: this.codeLabel.text });
  }

  protected showContent({ title, text, confirm, hint, code, hasAvatar = false }: WindowContent) {
    this.title.text = title;
    this.textLabel.text = text;
    this.confirmButton.active = confirm !== undefined;
    this.confirmText.text = confirm ?? "";
    this.headNode.active = hasAvatar;
    this.codeRow.active = code !== undefined;
    this.codeLabel.notI18n$ = true;
    this.codeLabel.text = code ?? "";
    this.editBox.node.active = hint !== undefined;
    this.editBox.notI18n$ = true;
    this.editBox.hint = hint ?? "";
  }
}

export { LinkageCardConfirmWindow as default };
