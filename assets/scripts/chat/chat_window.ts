import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Align } from "#engine/widgets/align";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { loadingTracker } from "#scripts/client_core/screens/loading_tracker";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameDataMain } from "#scripts/game_data/gamedata_main";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { keepDraft, resumeDraft } from "#scripts/global/windows/drafts";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ChatSessionView } from "./chat_session_view";
import { ChatMgr } from "./gamedata_chat";

const { None, World, Guild, Private, Activity } = emChatChannel;

export interface ChatOpening {
  /** The channel to show first. */
  channelType?: emChatChannel;
  /** ID of the player whose conversation is opened. */
  receiverId?: number;
}

interface Tab {
  channel: emChatChannel;
  toggle: string;
  title: string;
  lock?: string;
}

const TABS = {
  world: { channel: World, toggle: "toggle_world", title: "i18n_137" },
  activity: { channel: Activity, toggle: "toggle_activity", title: "i18n_8001868" },
  guild: { channel: Guild, toggle: "toggle_guild", title: "i18n_10465", lock: SystemTargetType.GUILD },
  private: { channel: Private, toggle: "toggle_private", title: "i18n_12193" },
} satisfies Record<string, Tab>;

const FRIENDS_TEXT = "i18n_12020";
const CLOSED_TEXTS: Partial<Record<emChatChannel, string>> = {
  [None]: "i18n_151",
  [World]: "i18n_11179",
  [Guild]: "i18n_149",
};
const MAX_TEXT_LENGTH = { default: 80, unlimited: 1000 };
/** When the input field is hidden, the panel's background grows by the height of the field minus this. */
const BOTTOM_MARGIN = 20;

/** ASCII, Chinese characters and punctuation. */
const ALLOWED_CHARACTERS =
  /^[\p{ASCII}\u4e00-\u9fa5\u2014\u2018\u2019\u201c\u201d\u2026\u3001\u3002\u3008-\u3011\u3014\u3015\uff01\uff08\uff09\uff0c\uff0e\uff1a\uff1b\uff1f]*$/u;

/** The chat with all its channels, and the input field. */
@component("chat_window")
export class ChatWindow extends BaseWindow {
  static readonly resPath: string = "prefab/hall/chat/chat_window";
  static readonly nodeConfig: NodeConfig = {
    editEvents: (["editingDidEnded", "editingReturn"] as const).map((key) => ({
      node: "window.input.edit",
      key,
      handler: "onTyped",
    })),
  };

  override displayType = DisplayType.FullCover;
  override mask = 204;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.tabs", type: "tab_container" }) tabContainer: TabContainer;
  @ncg("window.tabs") tabBar: Node;
  @ncg("window.top.ribbon.title:lab") title: Label;
  @ncg("window.top.friends") friendsButton: Node;
  @ncg("window.top.back") btnBack: Node;
  @ncg("window.input") inputNode: Node;
  @ncg({ path: "window.input.edit", type: "EditBox" }) edit: EditBox;
  @ncg({ path: "window.content", type: "Align" }) contentArea: Align;
  @ncg({ path: "window.bg", type: "Align" }) contentBg: Align;
  /** In tab order. */
  protected tabs: readonly Tab[] = [TABS.world, TABS.activity, TABS.guild, TABS.private];
  /** Texts that were typed but not sent, by channel. Private ones are stored by the other player's ID. */
  readonly inputStr = new Map<number, string>();
  noLimit = false;
  _selectSession: number | undefined = undefined;
  private session: ChatSessionView | undefined = undefined;
  /** Bottom margins of the tab's content and of its background while the input field is shown. */
  private bottomMargins = { content: 0, bg: 0 };
  private isSending = false;

  get channels() {
    return this.tabs.map(({ channel }) => channel);
  }

  override onLoad() {
    super.onLoad();
    const listen = Notifier.listen.bind(Notifier);
    listen(GameEventType.CHAT_PRIVATE_SESSION_SELECT, this.onSelect, this);
    listen(GameEventType.ON_CHAT_FRIENDS_SESSION_TOGGLED, this.onFriendsToggled, this);
    listen(GameEventType.CHAT_PRIVATE_SYNC, this.openConversation, this);
    listen(FightEventType.BEGIN, this.onFightBegin, this);
    showBadge(this.getTabNode(Private).find("redpoint") as Node, RedDotKey.ChatPrivate);
    this.edit.notI18n$ = true;
    this.bottomMargins = { content: Number(this.contentArea.bottom), bg: Number(this.contentBg.bottom) };
    this.tabContainer.initLock(Object.fromEntries(this.tabs.map(({ lock }, index) => [index, lock])));
    // Stop taps on the lock, so that they don't reach the tab below it.
    const lock = this.getTabNode(Guild).getChildByName("lock");
    lock?.on(NodeEvent.touchStart, (event: TouchEvent) => event.stop(), this);
    this.tabContainer.setOpenTabCallback((index, page) => this.onTabOpened(index, page));
    this.tabContainer.setPageLoadedCallback((index, page) => {
      if (this.channels[index] === Private)
        this.session = page.getComponent<ChatSessionView>("chat_session_view");
    });
    this.showButtons(false);
    void ChatMgr.getPrivateSessions(true);
  }

  override onShow({ channelType, receiverId }: ChatOpening = {}) {
    ChatMgr.connectChat();
    this.noLimit = SystemInfo.chatNotLimitUid.includes(UserInfo.playerId ?? 0);
    this.edit.maxLength = this.noLimit ? MAX_TEXT_LENGTH.unlimited : MAX_TEXT_LENGTH.default;
    this._selectSession = receiverId;
    const index = this.channels.indexOf(channelType ?? None);
    if (index >= 0) this.tabContainer.changeTab(index);
    else this.showInput();
  }

  override onDestroy() {
    super.onDestroy();
    this.tabContainer.setOpenTabCallback(() => {});
    ChatMgr.clearLocalPrivateSessions();
  }

  protected get channel() {
    return this.channels[this.tabContainer.getTabIdx()] ?? None;
  }

  /**
   * Key of the current text in `inputStr`: the other player's ID in a private conversation, otherwise the
   * channel.
   */
  private get inputKey() {
    return (this.channel === Private && this._selectSession) || this.channel;
  }

  private getTabNode(channel: emChatChannel) {
    return this.tabBar.getChildByName(this.tabs[this.channels.indexOf(channel)].toggle) as Node;
  }

  // Tabs

  private onTabOpened(index: number, _page: Node) {
    this.title.text = this.tabs[index].title;
    this.restoreDraft();
    this.showInput();
    const isPrivate = this.channel === Private;
    this.showButtons(isPrivate && Boolean(this.session?.isInSession()));
    if (isPrivate && this._selectSession)
      Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_SELECT, this._selectSession);
  }

  /**
   * Shows the input field, except in the lists of conversations and friends, where there is nobody to write
   * to.
   */
  private showInput() {
    const isShown = this.channel !== Private || Boolean(this._selectSession);
    const { height } = this.inputNode;
    this.inputNode.active = isShown;
    this.contentArea.bottom = this.bottomMargins.content - (isShown ? 0 : height);
    this.contentBg.bottom = this.bottomMargins.bg - (isShown ? 0 : height - BOTTOM_MARGIN);
    for (const area of [this.contentArea, this.contentBg]) area.updateAlignment();
  }

  /** Shows the button that leaves a conversation, or the one that opens the friends. */
  protected showButtons(isInConversation: boolean) {
    this.btnBack.active = isInConversation;
    this.friendsButton.active = !isInConversation;
  }

  @ccg({ node: "window.tabs.toggle_guild.lock" })
  onClickLock() {
    GF.showTip("i18n_847");
  }

  // Private conversations

  private onSelect(playerId?: number) {
    if (this.channel === Private) this.onTyped();
    this._selectSession = playerId;
    if (this.channel !== Private) return;
    if (playerId) this.restoreDraft();
    this.showInput();
    this.showButtons(Boolean(playerId));
  }

  private openConversation(playerId: number) {
    if (this.channel === Private)
      return Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_SELECT, playerId);
    this._selectSession = playerId;
    this.tabContainer.changeTab(this.channels.indexOf(Private));
  }

  @ccg("window.top.friends")
  onClickFriends() {
    if (this.channel === Private) return Notifier.trigger(GameEventType.CHAT_TOGGLE_FRIENDS_SESSION);
    openWindow("friends_window");
    this.close();
  }

  private onFriendsToggled(isShown: boolean) {
    if (this.channel === Private) this.title.text = isShown ? FRIENDS_TEXT : TABS.private.title;
  }

  @ccg("window.top.back")
  onClickBack() {
    Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_SELECT);
  }

  // Writing

  /**
   * Name under which the typed text is stored while the page reloads. Each private conversation has its own.
   */
  private get draftName() {
    return `chat ${this.channel} ${this.channel === Private ? this._selectSession : ""}`;
  }

  private restoreDraft() {
    this.edit.text = "";
    resumeDraft(this.edit, this.draftName);
    this.edit.text += this.inputStr.get(this.inputKey) ?? "";
    this.onTyped();
  }

  onTyped() {
    this.inputStr.set(this.inputKey, this.edit.text);
  }

  @ccg("window.input.send")
  async onClickSend() {
    const { channel, inputKey, draftName } = this;
    const text = this.getTextToSend(channel);
    if (text === undefined || this.isSending) return;
    const message = this.edit.text;
    // Clear the field now, because text that is typed while the message is being sent belongs to the next
    // one.
    this.edit.text = "";
    this.onTyped();
    this.isSending = true;
    loadingTracker.begin(this);
    const isSent = await ChatMgr.sendChatMsg(channel, text, this._selectSession);
    loadingTracker.end(this);
    this.isSending = false;
    if (isSent) return;
    if (this.isAlive) this.restoreText(inputKey, message);
    else keepDraft(draftName, message);
  }

  /** Puts the text of an unsent message back, before anything that was typed since. */
  private restoreText(inputKey: number, message: string) {
    const isOpen = inputKey === this.inputKey;
    const text = message + (isOpen ? this.edit.text : (this.inputStr.get(inputKey) ?? ""));
    this.inputStr.set(inputKey, text);
    if (isOpen) this.edit.text = text;
  }

  /** Returns the typed text; undefined if there is none, or if it can't be sent. A tip says why. */
  private getTextToSend(channel: emChatChannel) {
    const refuse = (tip?: string) => void (tip && GF.showTip(tip));
    if (!ChatMgr.canSpeakChannel(channel)) return refuse(CLOSED_TEXTS[channel]);
    if (ChatMgr.getTimeLimit(channel) > 0) return refuse("i18n_1029");
    const typedText = this.inputStr.get(this.inputKey);
    if (!typedText) return undefined;
    if (ChatMgr.checkChargeLock()) return undefined;
    if (ChatMgr.getCountLimit(channel) <= 0) return refuse("i18n_1173");
    const text = typedText.trim();
    if (!this.noLimit && !ALLOWED_CHARACTERS.test(text)) return refuse("i18n_848");
    return text || refuse("i18n_849");
  }

  // Closing

  private onFightBegin() {
    if (SystemInfo.mainForbidJumpCloseChat && GameDataMain.isInForbidJumpFightType()) this.close();
  }

  @ccg("window.top.close")
  onClickClose() {
    this.close();
  }
}

/** The chat window on top of the guild-war map. Its tabs are hidden, so the caller chooses the channel. */
@component("chat_gvg_window")
export class ChatGVGWindow extends ChatWindow {
  static override readonly resPath = "prefab/hall/chat/chat_gvg_window";

  override displayType = DisplayType.FreeFloat;
  protected override tabs: readonly Tab[] = [TABS.world, TABS.guild, TABS.private];

  override onShow(opening?: ChatOpening) {
    super.onShow(opening);
    this.tabBar.active = false;
  }

  protected override showButtons(_isInConversation: boolean) {
    this.btnBack.active = this.friendsButton.active = false;
  }
}
