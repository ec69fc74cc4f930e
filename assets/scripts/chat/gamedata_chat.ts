import "./chat_events";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import { delegateToParts, type Methods } from "#scripts/client_core/modules/parts";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { ChatMessage } from "#scripts/protocol/chat_codec";
import { emChatChannelType, getPartitionRegion, getServerRegion } from "#scripts/protocol/chat_codes";
import { checkErrCode } from "./chat_errors";
import { ChatIdentity } from "./chat_identity";
import { getMessageId, isMsgSupportMenu, isShowChatMainFight } from "./chat_kinds";
import { ChatLimits } from "./chat_limits";
import { ChatLog } from "./chat_log";
import { getSysUser, getUserName } from "./chat_names";
import { getChatProductCfg, getChatShareCfg } from "./chat_notices";
import { ChatPosts } from "./chat_posts";
import { ChatReports } from "./chat_reports";
import { ChatRooms } from "./chat_rooms";
import { ChatRules } from "./chat_rules";
import { ChatSender } from "./chat_sender";
import { ChatSessions } from "./chat_sessions";
import { ChatStore } from "./chat_store";
import { ChatTabs } from "./chat_tabs";
import { formatTime, getTimeStr } from "./chat_time";
import { ChatUnread } from "./chat_unread";
import type { IMConfig } from "./im/im_config";
import { IMSdk } from "./im/im_sdk";

/** The game's chat. Provides the methods of its parts, and reacts to logins, purchases and shares. */
export class GameDataChatClass extends IMSdk {
  readonly rules = new ChatRules();
  readonly tabs = new ChatTabs(this);
  readonly identity = new ChatIdentity(this, this.rules, () => this.getGuildInfo());
  readonly rooms = new ChatRooms(this, this.rules, this.tabs, this.identity);
  readonly unread = new ChatUnread(this.rules, this.tabs);
  readonly store = new ChatStore(this, this.rules, this.tabs, (...news) =>
    this.sessions.onPrivateMessages(...news),
  );
  readonly sessions = new ChatSessions(this, this.tabs, this.store, this.unread);
  readonly reports = new ChatReports(this);
  readonly limits = new ChatLimits(this.rules, this.tabs);
  readonly sender = new ChatSender(this, this.tabs, this.limits, this.sessions);
  readonly posts = new ChatPosts(this, this.limits, this.sender, this.sessions);

  // Functions that belong to no part
  readonly checkErrCode = checkErrCode;
  readonly formatTime = formatTime;
  readonly getChatProductCfg = getChatProductCfg;
  readonly getChatShareCfg = getChatShareCfg;
  readonly getMessageId = getMessageId;
  readonly getSysUser = getSysUser;
  readonly getTimeStr = getTimeStr;
  readonly getUserName = getUserName;
  readonly isMsgSupportMenu = isMsgSupportMenu;
  readonly isShowChatMainFight = isShowChatMainFight;

  messageChangeKey = "";
  /** Whether the connection was requested. */
  private _init = false;
  /** The setup that is in progress. A logout resets it. */
  private currentSetup?: object;

  get _currentPrivateSessions() {
    return this.sessions._currentPrivateSessions;
  }

  // Setup

  override getNow() {
    return ServerTime.getServerTimeMS();
  }

  override setupConfig(): IMConfig {
    const { chatHistoryConfig, chatAppIdOnline, chatAppIdTest, appVersion, chatServerOnline } = SystemInfo;
    const { historyCount, privateHistoryCount, activityHistoryCount, historyRefreshCount } =
      chatHistoryConfig;
    const { WorldChat, AllianceChat, CustomDisposableChat, PrivateChat, CustomChat } = emChatChannelType;
    const types = [WorldChat, AllianceChat, CustomDisposableChat, PrivateChat, CustomChat];
    return {
      appId: this.isOnline() ? chatAppIdOnline : chatAppIdTest,
      serverId: String(this.getServerId()),
      appVersion,
      sdkVersion: "1.0",
      pf: "wx",
      /** A getter, because the address contains a hash of the current login's token. */
      get url() {
        return chatServerOnline.replace("{proof}", EncodeDecode.hex_md5(getPlayerRecord().Token));
      },
      heartBeatDelta: 60,
      historyCount: {
        [WorldChat]: historyCount,
        [AllianceChat]: historyCount,
        [CustomDisposableChat]: historyCount,
        [PrivateChat]: privateHistoryCount,
        [CustomChat]: activityHistoryCount,
      },
      historyRefreshCount: Object.fromEntries(types.map((type) => [type, historyRefreshCount])),
    };
  }

  override setupAppInfo() {
    return { appName: "i18n_1022", packageName: "", buildVersion: 1, appVersion: SystemInfo.version };
  }

  override setupWorldChannelId() {
    const serverId = this.getServerId();
    return this.isServerYoung()
      ? getServerRegion(this.appId, serverId)
      : getPartitionRegion(this.appId, this.getPartitionId(serverId));
  }

  override enableActivityChannel() {
    return Boolean(SystemInfo.chatConfig?.enableActivityChannel);
  }

  override getDeviceInfo() {
    return super.getDeviceInfo(SystemInfo.deviceId);
  }

  // Login and logout

  init() {
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onInit, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLock, this);
    Notifier.listen(GameEventType.ON_RESTART, this.onLogout, this);
    Notifier.listen(GameEventType.ON_LOGIN_OUT, this.onLogout, this);
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
    Notifier.listen(GameEventType.SHARE_TO_CHANNEL, this.onShare, this);
    Notifier.listen(GameEventType.TIME_HOURLY, this.onHour, this);
    this.addChatSDKListener(
      (push) => this.onNewFriend(push),
      (request) => this.onFriendApply(request),
      () => this.onChatLogin(),
    );
  }

  async onInit() {
    if (this.currentSetup || !this.getSystemUnlock()) return;
    if (this.isInit) return this.connectChat();
    const setup = {};
    this.currentSetup = setup;
    try {
      const user = await this.getUserInfo();
      if (this.currentSetup !== setup) return;
      if (this.Init()) {
        this.setUserInfo(user).setupDeviceInfo(this.getDeviceInfo());
        this.messageChangeKey = this.addMessageChangeListener((...change) =>
          this.onChatMessageChanged(...change),
        );
      }
      this.connectChat();
    } catch (error) {
      ChatLog.error("the chat could not start:", error);
    } finally {
      if (this.currentSetup === setup) this.currentSetup = undefined;
    }
  }

  connectChat() {
    if (!this.getSystemUnlock()) return;
    if (!this.isInit) return void this.onInit();
    if (this._init) return this.onNetworkBack();
    this._init = true;
    // Only log the error, because the client retries by itself.
    this.connectChatRoom().catch((error) => ChatLog.log("connecting failed, retrying:", error));
  }

  /** Connects if the connection wasn't requested yet. Called whenever the player makes progress. */
  updateLock() {
    if (!this._init) this.connectChat();
  }

  onLogout() {
    try {
      this.UnInit();
      bus.FriendsMgr.UnInit();
    } catch (error) {
      ChatLog.error("closing the chat failed:", error);
    }
  }

  /** Resets the chat, because the next login may be that of another player on another server. */
  override UnInit() {
    super.UnInit();
    for (const part of [this.rooms, this.unread, this.store, this.sessions, this.reports]) part.clear();
    this.currentSetup = undefined;
    this.isInit = false;
    this._init = false;
    this.isMutiLogin = false;
  }

  // Events of the chat and of the game

  onChatLogin() {
    // Read the unread counts again, because another tab may have changed them while this page was suspended.
    this.unread.clear();
    bus.FriendsMgr.onChatLogin();
    void this.updateReportRemainTimes();
    // Join the guild's channel again if the last change hasn't reached the chat server, because the player
    // may have changed the guild.
    if (this.identity.isOutdated) void this.joinGuild();
  }

  /** Requests the number of reports again if none are left, because a new day allows new ones. */
  private onHour() {
    if (this.getReportRemainingTimes() <= 0) void this.updateReportRemainTimes();
  }

  onNewFriend(push: ChatMessage<"FriendPush">) {
    bus.FriendsMgr.onNewFriend(push);
  }

  onFriendApply(request: ChatMessage<"FriApply">) {
    bus.FriendsMgr.onFriendApply(request);
  }

  private onPurchase({ ProductId }: { ProductId?: string }) {
    if (this._init && ProductId && getChatProductCfg(ProductId)) this.sendBuyProductMsg(ProductId);
  }

  private onShare({ shareItemId, shareChannelType }: { shareItemId: string; shareChannelType: number }) {
    if (this._init && shareItemId && shareChannelType && getChatShareCfg(shareItemId))
      void this.sendShareMsg(shareItemId, shareChannelType);
  }
}

export interface GameDataChatClass
  extends Methods<ChatRules>,
    Methods<ChatTabs>,
    Methods<ChatIdentity>,
    Methods<ChatRooms>,
    Methods<ChatUnread>,
    Methods<ChatStore>,
    Methods<ChatSessions>,
    Methods<ChatReports>,
    Methods<ChatLimits>,
    Methods<ChatSender>,
    Methods<ChatPosts> {}

delegateToParts(GameDataChatClass, {
  rules: ChatRules,
  tabs: ChatTabs,
  identity: ChatIdentity,
  rooms: ChatRooms,
  unread: ChatUnread,
  store: ChatStore,
  sessions: ChatSessions,
  reports: ChatReports,
  limits: ChatLimits,
  sender: ChatSender,
  posts: ChatPosts,
});

export const ChatMgr = new GameDataChatClass();

bus.setModule("ChatMgr", ChatMgr);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    ChatMgr: GameDataChatClass;
  }
}
