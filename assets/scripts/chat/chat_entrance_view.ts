import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { cvtChannelTypeToChannel, emChatChannel, getMessageTime } from "#scripts/commons/chat/im_models";
import type { HallChat } from "#scripts/commons/hall/hall_slots";
import { GameDataMain } from "#scripts/game_data/gamedata_main";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { UNNAMED_TEXT_KEY } from "#scripts/global/widgets/name_text";
import { openWindow } from "#scripts/global/windows/open_window";
import { emChatChannelType } from "#scripts/protocol/chat_codes";
import { readCallForHelp } from "#scripts/protocol/chat_contents";
import { chatMsgKey, type StoredMessage } from "./chat_kinds";
import type { ChatChange } from "./chat_store";
import { ChatMgr } from "./gamedata_chat";

export interface EntranceParams {
  /** Channel whose latest message is shown first. A tap opens the chat in this channel. */
  channelType: emChatChannel;
  /** Messages of this channel stay for a while before those of other channels replace them. */
  longTimeShow?: emChatChannel;
}

const { text_my, text_other, sys, bbqsos_my, bbqsos_other } = chatMsgKey;
const SHOWN_MESSAGE_TYPES: readonly (chatMsgKey | undefined)[] = [
  text_my,
  text_other,
  sys,
  bbqsos_my,
  bbqsos_other,
];
const HELP_MESSAGE_TYPES: readonly (chatMsgKey | undefined)[] = [bbqsos_my, bbqsos_other];

const channelNames: Partial<Record<number, string>> = {
  [emChatChannelType.WorldChat]: "i18n_140",
  [emChatChannelType.AllianceChat]: "i18n_141",
  [emChatChannelType.PrivateChat]: "i18n_12033",
  [emChatChannelType.CustomDisposableChat]: "i18n_12106",
  [emChatChannelType.CustomChat]: "i18n_8001868",
};

const MAX_NAME_LENGTH = 8;
const MAX_TEXT_LENGTH = { default: 16, private: 24 };

/** The latest chat message, shown on other screens. A tap opens the chat. */
@component("chat_entrance_view")
export class ChatEntranceView extends BaseView implements HallChat {
  static readonly resPath = "prefab/hall/chat/chat_entrance_view";

  @ncg("layout.channel:lab") channelLab: Label;
  @ncg("layout.content:lab") contentLab: Label;
  channelType = emChatChannel.World;
  longTimeShow: emChatChannel | undefined = undefined;
  /** Whether the current fight leaves room for this view. */
  fightShow = true;
  chatData: StoredMessage | undefined = undefined;
  lastMsgInfo: { type: emChatChannel | undefined; time: number } | undefined = undefined;
  /** Number of calls of `onLoad` and `init`, which happen in any order. The view starts after both. */
  private initNum = 0;

  override init(params?: EntranceParams) {
    super.init(params);
    if (!params) return;
    this.channelType = params.channelType;
    this.longTimeShow = params.longTimeShow;
    this.startWhenReady();
  }

  override onLoad() {
    super.onLoad();
    const listen = Notifier.listen.bind(Notifier);
    listen(GameEventType.CHAT_REFRESH, this.onRefresh, this);
    listen(GameEventType.SYSTEM_UNLOCK, this.updateVisibility, this);
    listen(GameEventType.CHAT_CLEAR_GUILD_MSG, this.reload, this);
    listen(GameEventType.CHAT_USER_UPDATE, this.showStoredMessages, this);
    listen(GameEventType.BLACK_LIST_SYNC, this.onBlocked, this);
    for (const event of [GameEventType.HIDE_FZ, GameEventType.HIDE_ALL_FZ]) listen(event, this.onHide, this);
    this.contentLab.notI18n$ = true;
    this.startWhenReady();
  }

  showEnter(fightType: number) {
    this.fightShow = ChatMgr.isShowChatMainFight(fightType);
    this.updateVisibility();
  }

  @ccg("")
  onClick() {
    if (!GameDataMain.checkForbidJumpFightType())
      openWindow("chat_window", { channelType: this.channelType });
  }

  private startWhenReady() {
    this.initNum++;
    if (this.initNum !== 2) return;
    this.updateVisibility();
    this.reload();
  }

  private updateVisibility() {
    this.node.active = ChatMgr.getSystemUnlock() && this.fightShow;
  }

  private onHide(isShown: number) {
    this.node.scale = isShown === 0 ? 0 : 1;
  }

  private reload() {
    this.chatData = undefined;
    this.channelLab.text = this.contentLab.text = "";
    if (!this.showStoredMessages()) ChatMgr.connectChat();
  }

  /** Replaces the message if its sender has just been blocked. */
  private onBlocked() {
    const { channelType = 0, senderUserId = 0 } = this.chatData?.commonPart ?? {};
    if (ChatMgr.needsBlockMsg(cvtChannelTypeToChannel(channelType), senderUserId)) this.reload();
  }

  private showStoredMessages() {
    const { channelType } = this;
    const data = ChatMgr.getChatData(channelType) ?? [];
    if (data.length > 0) this.refresh({ channelType, data }, true);
    return data.length > 0;
  }

  private onRefresh(change: ChatChange) {
    const { channelType } = change;
    const { Guild, Siege } = emChatChannel;
    if (this.channelType === Guild && channelType !== Guild) return;
    if (this.channelType !== Siege && channelType === Siege) return;
    const { type, time = 0 } = this.lastMsgInfo ?? {};
    const mustStay = this.longTimeShow !== undefined && type === this.longTimeShow && channelType !== type;
    const passedSeconds = ServerTime.getServerTime() - time;
    const waitSeconds = mustStay && passedSeconds > 0 ? SystemInfo.chatLongTimeShow - passedSeconds : 0;
    if (waitSeconds <= 0) return this.refresh(change);
    this.unscheduleAll();
    this.scheduleOnce(() => this.refresh(change), waitSeconds);
  }

  private refresh({ channelType, data }: Pick<ChatChange, "channelType" | "data">, isForced = false) {
    const message = data.findLast(({ key }) => SHOWN_MESSAGE_TYPES.includes(key));
    if (!message) return;
    const shownTime = Number(this.chatData?.serverPart?.serverTime ?? 0);
    if (!isForced && shownTime > getMessageTime(message)) return;
    this.unscheduleAll();
    this.lastMsgInfo = { type: channelType, time: ServerTime.getServerTime() };
    this.chatData = message;
    this.show(message);
  }

  private show({ key, commonPart }: StoredMessage) {
    const { channelType = 0, senderUserId = 0, content = "" } = commonPart ?? {};
    this.channelLab.text = `【${channelNames[channelType] ?? ""}】`;
    const message = HELP_MESSAGE_TYPES.includes(key) ? (readCallForHelp(content)?.content ?? "") : content;
    const maxLength =
      channelType === emChatChannelType.PrivateChat ? MAX_TEXT_LENGTH.private : MAX_TEXT_LENGTH.default;
    const text = message.replace(/\\n|[\r\n]/g, "").vk_cut(maxLength, "...");
    this.contentLab.text = `${this.getSenderName(senderUserId)}:${text}`;
  }

  /**
   * Returns the sender's name, shortened. Only names given by the game are translated, because a player's
   * name may look like a text key.
   */
  private getSenderName(senderId: Parameters<typeof ChatMgr.getUserName>[0]) {
    const name = ChatMgr.getUserName(senderId);
    const isGameText = ChatMgr.isSystemUid(senderId) || name === UNNAMED_TEXT_KEY;
    return (isGameText ? I18N.getCfgString(name) : name).vk_cut(MAX_NAME_LENGTH, "...");
  }
}
