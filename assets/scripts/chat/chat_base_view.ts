import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { MenuRecord } from "./chat_popup_menu";
import type { ChatScrollView } from "./chat_scroll_view";
import type { ChatChange } from "./chat_store";
import { ChatMgr } from "./gamedata_chat";
import { updateMessageList } from "./message_list_update";

const NO_GUILD_TEXT = "i18n_149";
const EMPTY_TEXT = "i18n_31500001";

/** Shows all messages of a channel. */
export abstract class ChatBaseView extends BaseView {
  static readonly resPath = "prefab/hall/chat/chat_view";

  @ncg({ path: "list", type: "chat_scroll_view" }) list: ChatScrollView;
  @ncg("none") none: Node;
  @ncg("none.text:lab") noneText: Label;
  abstract viewName: string;
  abstract channelType: emChatChannel;
  /** Whether the list must be rebuilt when the tab is shown. It isn't updated while the tab is hidden. */
  private isOutdated = true;

  override onLoad() {
    super.onLoad();
    this.node.name = this.viewName;
    this.list.init(this.channelType);
    Notifier.listen(GameEventType.CHAT_REFRESH, this.onRefresh, this);
    Notifier.listen(GameEventType.CHAT_MESSAGE_POPUP_MENU, this.onMenu, this);
    for (const event of [GameEventType.CHAT_CLEAR_GUILD_MSG, GameEventType.BLACK_LIST_SYNC])
      Notifier.listen(event, this.showAll, this);
    // Update the text for an empty list, because the player may join a guild while the tab is open.
    Notifier.listen(GameEventType.GUILD_ID_UPDATE, this.updateEmptyNotice, this);
  }

  override onEnable() {
    super.onEnable();
    if (this.isOutdated) this.showAll();
  }

  private get messages() {
    return ChatMgr.getChatData(this.channelType) ?? [];
  }

  private showAll() {
    this.isOutdated = !this.node.activeInHierarchy;
    if (this.isOutdated) return;
    this.list.setData(this.messages);
    this.updateEmptyNotice();
  }

  private onRefresh(change: ChatChange) {
    if (change.channelType !== this.channelType) return;
    if (!this.node.activeInHierarchy) this.isOutdated = true;
    else updateMessageList(this.list, change, this.messages);
    this.updateEmptyNotice();
  }

  private updateEmptyNotice() {
    this.none.active = this.list.getItems().length === 0;
    const lacksGuild = this.channelType === emChatChannel.Guild && !ChatMgr.isJoinGuild();
    this.noneText.text = lacksGuild ? NO_GUILD_TEXT : EMPTY_TEXT;
  }

  private onMenu(record?: MenuRecord) {
    if (this.node.activeInHierarchy) this.list.showMenu(record);
  }
}

@component("chat_world_view")
export class ChatWorldView extends ChatBaseView {
  viewName = "chat_world_view";
  channelType = emChatChannel.World;
}

@component("chat_activity_view")
export class ChatActivityView extends ChatBaseView {
  viewName = "chat_activity_view";
  channelType = emChatChannel.Activity;
}

@component("chat_guild_view")
export class ChatGuildView extends ChatBaseView {
  viewName = "chat_guild_view";
  channelType = emChatChannel.Guild;
}
