import { component, findComponentClass } from "#engine/component";
import type { Node } from "#engine/node";
import { ChatTypeSpeakBase } from "./chat_type_speak_base";

/** A message that the game creates: a card of fixed size with a button. */
@component("chat_type_card_base")
export class ChatTypeCardBase extends ChatTypeSpeakBase {
  override isShowBubble = false;
  private initialTextY: number | undefined = undefined;
  private initialHeight: number | undefined = undefined;

  override adjustWidth() {}

  override adjustHeight() {
    this.initialHeight ??= this.node.height;
    this.node.height = this.initialHeight;
  }

  override onClickContent() {}

  onClickBut() {}

  /** Shows the button if the feature is available, and the window that it opens exists. */
  protected showButton(button: Node, isAvailable: boolean, windowName: string) {
    button.active = isAvailable && findComponentClass(windowName) !== undefined;
    this.initialTextY ??= this.contentLab.node.y;
    // Center the text on the card if there is no button below it.
    this.contentLab.node.y = button.active ? this.initialTextY : -this.contentNode.height / 2;
  }
}
