import { clock } from "#engine/clock";
import { I18N } from "#scripts/client_core/texts/i18n";
import type { ChannelBase, SenderInfo } from "#scripts/commons/chat/im_models";
import { type ChatDraft, type ChatMessage, toLong } from "#scripts/protocol/chat_codec";
import { emChatChannelType, worldChannelId } from "#scripts/protocol/chat_codes";
import { IMChannelData } from "./im_channel_data";
import { IMClient } from "./im_client";
import { IMData } from "./im_data";
import { emIMEventState, IMEvent, IMEventKeys } from "./im_emitter";
import { IMLog } from "./im_log";
import type { IMResponse } from "./im_response";
import { type IMConfig, IMSdkChannels } from "./im_sdk_channels";
import { IMTimer } from "./im_timer";

const usualCounts = (count: number) => ({ 1: count, 2: count, [-4]: count });

const USUAL_CONFIG: IMConfig = {
  appId: 666_666,
  serverId: "1",
  appVersion: "1.0",
  sdkVersion: "1.0",
  pf: "wx",
  url: "",
  heartBeatDelta: 240,
  historyCount: usualCounts(100),
  historyRefreshCount: usualCounts(10),
};

const USUAL_APP = { appName: "sdk-测试", packageName: "", buildVersion: 1, appVersion: "1.0" };

/** The player as the game describes him to the chat. */
export interface GameUser extends Omit<ChatDraft<"UserInfo">, "userId"> {
  userId?: number;
}

/** What players of one kind of channel may send. */
export interface ChatLimit {
  lordLevel: number;
  /** The longest text. */
  characterCount: number;
  /** Seconds between two messages. */
  frequency: number;
}

export interface ChatConfig {
  globalConfig?: { chatLimit?: Record<string, ChatLimit | undefined> };
}

type Heard<Name extends "FriendPush" | "FriApply" | "ChannelUpdatePush"> = (push: ChatMessage<Name>) => void;

/** Coming, staying and going. Whoever owns the chat fills in its hooks. */
export abstract class IMSdkSession extends IMSdkChannels {
  chatConfig?: ChatConfig;
  protected chatLimitMap?: Record<string, ChatLimit | undefined>;
  protected chatTimer = new IMTimer();
  /** The account came in through another device, which must not be thrown out in turn. */
  isMutiLogin = false;
  private appInfo: ChatDraft<"AppInfo"> = USUAL_APP;
  private deviceInfo?: ChatDraft<"DeviceInfo">;
  protected newFriendPush?: Heard<"FriendPush">;
  protected reqAddFriendPush?: Heard<"FriApply">;
  protected onLogin?: () => void;
  protected channelUpdatePush?: Heard<"ChannelUpdatePush">;

  // Hooks

  setupConfig(): IMConfig | undefined {
    return undefined;
  }

  setupAppInfo(): ChatDraft<"AppInfo"> | undefined {
    return undefined;
  }

  setupWorldChannelId() {
    return "";
  }

  getNow() {
    return clock.now();
  }

  enableActivityChannel() {
    return false;
  }

  abstract onRecvPush(push: IMResponse): void;
  protected abstract dropMessageListeners(): void;

  // Start and end

  Init() {
    if (this.isInit) return void IMLog.error("重复初始化，请检查调用");
    this.initChatInfo();
    this.client = new IMClient(this.config.heartBeatDelta);
    this.isInit = true;
    return this;
  }

  private initChatInfo() {
    this.config = this.setupConfig() ?? USUAL_CONFIG;
    this.appInfo = this.setupAppInfo() ?? USUAL_APP;
    this.appId = this.config.appId;
    this.setWorld(worldChannelId(this.appId, this.setupWorldChannelId()));
  }

  UnInit() {
    this.chatData?.clear();
    this.chatTimer.clear();
    this.channelData?.clear();
    this.client?.clear();
    this.dropMessageListeners();
    this.loginData = undefined;
  }

  setUserInfo(user: GameUser, reconnect = false) {
    this.keepUser(this.cvtGameUser(user));
    if (reconnect && !this.isLogin()) IMLog.log("未登录不用重新连接");
    else if (reconnect) void this.connectAndTell();
    return this;
  }

  async reqUpdateUserInfo(user: GameUser) {
    await this.mustBeLogin();
    const userInfo = this.cvtGameUser(user);
    const answer = await this.request("UpdateUserInfoReq", { userInfo });
    this.keepUser(userInfo);
    return answer;
  }

  setupDeviceInfo(device: ChatDraft<"DeviceInfo">) {
    this.deviceInfo = device;
    return this;
  }

  addChatSDKListener(
    newFriend: Heard<"FriendPush">,
    friendRequest: Heard<"FriApply">,
    login: () => void,
    channelUpdate?: Heard<"ChannelUpdatePush">,
  ) {
    this.newFriendPush = newFriend;
    this.reqAddFriendPush = friendRequest;
    this.onLogin = login;
    this.channelUpdatePush = channelUpdate;
  }

  removeChatSDKListener() {
    this.newFriendPush = this.reqAddFriendPush = this.onLogin = undefined;
  }

  private cvtGameUser(user: GameUser): ChatDraft<"UserInfo"> {
    return {
      userId: toLong(user.userId ?? 0),
      userName: user.userName,
      serverId: user.serverId ?? 0,
      language: user.language ?? I18N.subLang,
      level: user.level ?? 1,
      allianceId: user.allianceId ?? "",
      allianceName: user.allianceName ?? "",
      allianceRank: user.allianceRank ?? 1,
      headPic: user.headPic ?? "",
      userExtra: user.userExtra,
    };
  }

  private keepUser(userInfo: ChatDraft<"UserInfo">) {
    this.userInfo = userInfo;
    this.userId = toLong(userInfo.userId ?? 0);
    this.chatData?.setSelfUserInfo(userInfo);
  }

  // Connection

  async connectChatRoom() {
    await this.connect();
    IMLog.log("connected at", this.getNow());
  }

  async connect() {
    await this.mustBeInit();
    if (!this.chatData) {
      this.chatData = new IMData(this.keptOf);
      if (this.userInfo) this.chatData.setSelfUserInfo(this.userInfo);
    }
    this.channelData = new IMChannelData();
    this.loginData = undefined;
    const { appId, serverId, appVersion, sdkVersion, pf, url } = this.config;
    return this.client.connect(
      { appId, serverId, appVersion, sdkVersion, pf, url, roleId: String(this.userId) },
      (push) => this.onRecvPush(push),
      () => this.reconnect(),
      () => this.sendHeartBeat(),
      () => this.getNow(),
    );
  }

  reconnect() {
    if (this.isMutiLogin) return IMLog.log("多端登录不需要重连接");
    void this.connectAndTell();
  }

  private async connectAndTell() {
    IMEvent.emit(IMEventKeys.Reconnect, emIMEventState.Start);
    const end = await this.connectChatRoom().then(
      () => emIMEventState.Success,
      () => emIMEventState.Fail,
    );
    IMEvent.emit(IMEventKeys.Reconnect, end);
  }

  sendHeartBeat() {
    const { appId, userId } = this;
    this.request("WSPingReq", { appId, userId, pingTime: clock.now() }).catch(() => {});
  }

  // What follows a login

  protected onLoginResult(login: ChatMessage<"LoginResultPush">) {
    this.loginData = login;
    this.onLogin?.();
  }

  /** Each step needs the one before it; a broken chain begins anew with the next connection. */
  protected async onInitPush({ channelDataList, sendUserMap }: ChatMessage<"InitPush">) {
    this.chatData?.setGroupChannel(channelDataList);
    for (const channel of channelDataList) {
      const { channelType = 0, channelId = "" } = channel.channelBase ?? {};
      if (!channel.group?.status) this.channelData?.joinChannel(channelType, channelId, channel);
      else this.reqExitChannel(channelType, channelId).catch((error) => IMLog.log("not left:", error));
    }
    this.chatData?.recordSenderInfo(sendUserMap as Record<string, SenderInfo>);
    try {
      await this.reqConfig();
      await this.reqJoinChannelAfterConn();
      await this.reqHistoryMsgIdsAfterJoin();
    } catch (error) {
      IMLog.error("the login ended early:", error);
    }
  }

  async reqConfig() {
    const { userInfo, appInfo } = this;
    const { config } = await this.request("ConfigReq", {
      userInfo,
      appInfo,
      deviceInfo: this.describeDevice(),
    });
    const chatConfig = JSON.parse(config) as ChatConfig;
    if (!chatConfig.globalConfig) throw new Error("the chat's configuration is incomplete");
    this.chatConfig = chatConfig;
    this.chatLimitMap = chatConfig.globalConfig.chatLimit;
  }

  async reqJoinChannelAfterConn(worldId = this.worldChannelId) {
    const channels: ChannelBase[] = [{ channelId: worldId, channelType: emChatChannelType.WorldChat }];
    if (this.isUserInAlliance())
      channels.push({ channelId: this.allianceId, channelType: emChatChannelType.AllianceChat });
    channels.push(...(this.chatData?.getGroupChannel() ?? []));
    if (this.enableActivityChannel())
      channels.push({ channelId: this.longTermActivityId, channelType: emChatChannelType.CustomChat });
    return this.reqJoinChannelByData(channels);
  }

  private describeDevice(): ChatDraft<"DeviceInfo"> {
    return this.deviceInfo ?? { deviceId: String(this.userId), systemLang: I18N.subLang };
  }
}
