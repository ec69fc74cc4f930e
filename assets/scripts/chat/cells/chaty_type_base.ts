import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { emChatChannel } from "#scripts/commons/chat/im_models";
import type { StoredMessage } from "../chat_kinds";

export enum emChatType {
  chat = 0,
  sys = 1,
}

/** Maximum height of a text with a single line. */
const MAX_SINGLE_LINE_HEIGHT = 50;
/** How much wider and higher a bubble is than its text. */
const TEXT_PADDING = { width: 25, height: 10 };
/** How much higher a cell is than its bubble. */
const CELL_PADDING = 80;

const EMOJI_PATTERN = /[\u{1F300}-\u{1F3FF}\u{1F400}-\u{1F64F}\u{1F680}-\u{1F6FF}]/gu;

/** A message in a bubble that fits its text. Cells are reused, so `initData` sets everything they show. */
@component("chaty_type_base")
export class ChatTypeBase extends BaseComponent {
  @ncg("content.chat:lab") contentLab: Label;
  /** Label that measures how wide the text is on a single line. */
  @ncg({ path: "content.tmp:lab", type: "Label", optional: true }) tmpLab: Label | undefined = undefined;
  @ncg("bg") contentBg: Node;
  @ncg("content") contentNode: Node;
  /** The text that is shown. */
  content = "";
  data: StoredMessage;
  channel: emChatChannel;

  /**
   * Shows a message. The height has to be final when this returns, because the list measures the cell then.
   */
  initData(channel: emChatChannel, _before: StoredMessage | undefined, message: StoredMessage) {
    if (!this.node.isValid) return;
    this.channel = channel;
    this.data = message;
    this.setContent();
  }

  setContent() {}

  /** Sets the text. `isTyped` means that a player typed it, so it is never a text key. */
  delContent(text: string, isTyped = true) {
    for (const label of [this.contentLab, this.tmpLab]) if (label) label.notI18n$ = isTyped;
    this.unschedule(this.showEmoji);
    const plain = text.replace(EMOJI_PATTERN, "**");
    this.adjustItem(plain);
    if (plain === text) return;
    // Add emoji a frame later: drawing them takes time, and the list may only be measuring the cell.
    this.content = text;
    this.scheduleOnce(this.showEmoji);
  }

  private showEmoji() {
    this.adjustItem(this.content);
  }

  adjustItem(text: string) {
    this.content = text.replaceAll("\\n", "\n");
    for (const label of [this.contentLab, this.tmpLab]) {
      if (!label) continue;
      label.text = this.content;
      label.measure();
    }
    this.adjustWidth();
    this.adjustHeight();
    this.addExtraH();
  }

  protected get isOneLine() {
    return this.contentLab.node.height <= MAX_SINGLE_LINE_HEIGHT;
  }

  protected get textWidth() {
    return this.isOneLine && this.tmpLab ? this.tmpLab.node.width : this.contentLab.node.width;
  }

  adjustWidth() {
    this.contentBg.width = this.contentNode.width = this.textWidth + TEXT_PADDING.width;
  }

  adjustHeight() {
    const height = this.contentLab.node.height + TEXT_PADDING.height;
    this.contentBg.height = this.contentNode.height = height;
    this.node.height = height + CELL_PADDING;
  }

  addExtraH() {}

  @ccg("content")
  onClickContent() {
    core.Device.setClipboardData({ data: this.content });
  }
}
