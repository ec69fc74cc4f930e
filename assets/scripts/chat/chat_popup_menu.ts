import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { getMessageTime } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import type { StoredMessage } from "./chat_kinds";
import { ChatMgr } from "./gamedata_chat";

/** The part of a message that was tapped. */
export enum ChatMenuSource {
  nickname = 0,
  content = 1,
  head = 2,
}

export interface MenuRecord {
  /** Position of the menu in the list. */
  x: number;
  y: number;
  source: ChatMenuSource;
  content: string;
  nickName: string;
  isSelf: boolean;
  message: StoredMessage;
}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    MenuRecord: MenuRecord;
  }
}

@regSysConfig("ChatPopMenu")
class MenuSwitches {
  notShowReport = 0;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends MenuSwitches {}
}

/** Milliseconds after which a message can't be reported any more. */
const MAX_REPORT_AGE_MS = 21_600_000;

/** A menu next to a message, to copy or report it. */
@component("chat_popup_menu")
export class ChatPopupMenu extends BaseComponent {
  @ncg("btn_report") reportButton: Node;
  @ncg("divider") divider: Node;
  private record: MenuRecord | undefined = undefined;

  initData(record: MenuRecord) {
    this.record = record;
    if (ChatMgr.getReportRemainingTimes() <= 0 || SystemInfo.notShowReport) this.showReport(false);
    else if (!record.isSelf && record.message)
      this.showReport(ServerTime.getServerTimeMS() - getMessageTime(record.message) <= MAX_REPORT_AGE_MS);
  }

  override onDisable() {
    super.onDisable();
    this.record = undefined;
  }

  @ccg("btn_copy")
  onClickCopy() {
    if (!this.record) return;
    const { source, content, nickName } = this.record;
    const texts = { [ChatMenuSource.content]: content, [ChatMenuSource.nickname]: nickName };
    const data = texts[source as keyof typeof texts] ?? "";
    const success = () => Notifier.trigger(GameEventType.CHAT_MESSAGE_POPUP_MENU);
    core.Device.setClipboardData({ data, success });
  }

  @ccg("btn_report")
  onClickReport() {
    const { record } = this;
    if (!record?.message) return;
    openWindow("chat_report_reason_window", record);
    Notifier.trigger(GameEventType.CHAT_MESSAGE_POPUP_MENU);
  }

  protected showReport(isShown: boolean) {
    this.reportButton.active = this.divider.active = isShown;
  }
}

/** The menu for the player's own messages, which can't be reported. */
@component("chat_popup_menu_mine")
export class ChatPopupMenuMine extends ChatPopupMenu {}

@component("chat_popup_menu_others")
export class ChatPopupMenuOthers extends ChatPopupMenu {}
