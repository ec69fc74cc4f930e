import { component } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { I18N } from "#scripts/client_core/texts/i18n";
import { I18N_LANGUAGE } from "#scripts/client_core/texts/i18n_const";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { emChatChannel, getMessageTime } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { StoredMessage } from "../chat_kinds";
import { ChatMenuSource, type MenuRecord } from "../chat_popup_menu";
import { ChatTypeSpeakBase } from "./chat_type_speak_base";
import { emChatType } from "./chaty_type_base";

/** A text that a player has typed. */
@component("chat_type_text")
export class ChatTypeText extends ChatTypeSpeakBase {
  /**
   * Returns the text above a message. Private conversations go on for weeks, so they show the date above the
   * first message of each day instead of the time.
   */
  override getTimeStr(before: StoredMessage | undefined, message: StoredMessage) {
    if (this.channel !== emChatChannel.Private) return super.getTimeStr(before, message);
    const pattern = (I18N.subLang || I18N.lang) === I18N_LANGUAGE.EN ? "MM/DD/YYYY" : "YYYY-MM-DD";
    const [day, previousDay] = [message, before].map(
      (entry) => entry && ServerTime.formatTime(pattern, new Timestamp(getMessageTime(entry))),
    );
    return day === previousDay ? undefined : day;
  }

  override onClickContent() {
    this.showPopupMenu(ChatMenuSource.content);
  }

  override onClickName() {
    this.showPopupMenu(ChatMenuSource.nickname);
  }

  showPopupMenu(source: ChatMenuSource) {
    const { x, anchorY, height } = this.nameBtn;
    const record: MenuRecord = {
      x,
      y: (this.node.parent?.y ?? 0) + this.node.y + this._transitionY - anchorY * height,
      source,
      content: this.content,
      nickName: this.nameLab.text,
      isSelf: this.isMe,
      message: this.data,
    };
    Notifier.trigger(GameEventType.CHAT_MESSAGE_POPUP_MENU, record);
  }
}

@component("chat_type_my_speak")
export class ChatTypeSpeak extends ChatTypeText {
  override isMe = true;
}

@component("chat_type_other_speak")
export class ChatTypeOtherSpeak extends ChatTypeText {}

/** A message from the game itself. */
@component("chat_type_sys_speak")
export class ChatTypeSysSpeak extends ChatTypeSpeakBase {
  override chatType = emChatType.sys;
}
