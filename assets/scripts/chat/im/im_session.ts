import { clock } from "#engine/clock";
import { Engine } from "#scripts/client_core/modules/engine";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import {
  type ChatDraft,
  type ChatMessage,
  type ChatReply,
  type ChatRequestName,
  type Long,
  toLong,
} from "#scripts/protocol/chat_codec";
import { activityChannelId, guildChannelId, worldChannelId } from "#scripts/protocol/chat_codes";
import { IMChannelData } from "./im_channel_data";
import { IMClient } from "./im_client";
import {
  type ChatConfig,
  type ChatLimit,
  type IMConfig,
  USUAL_APP,
  USUAL_CONFIG,
  USUAL_COUNT,
} from "./im_config";
import { IMData } from "./im_data";
import { emIMEventState, IMEvent, IMEventKeys } from "./im_emitter";
import { IMLog } from "./im_log";
import { type IMResponse, ResponseError } from "./im_response";

/** The player's data, as the game sends it to the chat. */
export interface GameUser extends Omit<ChatDraft<"UserInfo">, "userId"> {
  userId?: number;
}

/**
 * A player's connection to the chat: identity, login, reconnection and logout. The parts of the chat send
 * requests through it.
 */
export abstract class IMSession {
  isInit = false;
  appId = 0;
  userId: Long = toLong(0);
  userInfo?: ChatDraft<"UserInfo">;
  worldChannelId = "";
  longTermActivityId = "";
  /** Whether the account has logged in on another device, which a reconnection would log out in turn. */
  isMutiLogin = false;
  config: IMConfig = USUAL_CONFIG;
  chatConfig?: ChatConfig;
  chatLimitMap?: Record<string, ChatLimit | undefined>;
  readonly chatData = new IMData((type) => this.getChannelHistoryCount(type) ?? USUAL_COUNT);
  readonly channelData = new IMChannelData();
  private client: IMClient;
  private appInfo = USUAL_APP;
  private deviceInfo?: ChatDraft<"DeviceInfo">;
  protected loginData?: ChatMessage<"LoginResultPush">;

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

  abstract onRecvPush(push: IMResponse): void;

  // Initialization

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
    this.worldChannelId = worldChannelId(this.appId, this.setupWorldChannelId());
    this.longTermActivityId = activityChannelId(this.worldChannelId);
  }

  UnInit() {
    this.chatData.clear();
    this.channelData.clear();
    this.client?.clear();
    this.loginData = undefined;
  }

  // The player

  /** Channel ID of the player's guild; empty without a guild. */
  get allianceId() {
    const guildId = this.userInfo?.allianceId;
    return guildId ? guildChannelId(this.appId, guildId) : "";
  }

  setUserInfo(user: GameUser, reconnect = false) {
    this.keepUser(this.cvtGameUser(user));
    if (reconnect && !this.isLogin()) IMLog.log("未登录不用重新连接");
    else if (reconnect) void this.connectAndTell();
    return this;
  }

  async reqUpdateUserInfo(user: GameUser) {
    this.mustBeLogin();
    const userInfo = this.cvtGameUser(user);
    const answer = await this.request("UpdateUserInfoReq", { userInfo });
    this.keepUser(userInfo);
    return answer;
  }

  setupDeviceInfo(device: ChatDraft<"DeviceInfo">) {
    this.deviceInfo = device;
    return this;
  }

  getDeviceInfo(deviceId = String(this.userId)) {
    return {
      deviceId,
      deviceName: $platform,
      deviceType: Engine.getOS(),
      systemArea: "",
      systemLang: I18N.subLang,
      systemVersion: SystemInfo.systemVersion,
    };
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
    this.chatData.setSelfUserInfo(userInfo);
  }

  // Connection

  async connectChatRoom() {
    await this.connect();
    IMLog.log("connected at", this.getNow());
  }

  async connect() {
    this.mustBeInit();
    this.channelData.clear();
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

  /** Called when the game's connection is back, because the chat's connection was lost as well. */
  hurry() {
    this.client?.hurry();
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

  // Requests

  isLogin() {
    return this.userInfo !== undefined && this.loginData !== undefined;
  }

  mustBeInit() {
    if (!this.isInit) throw ResponseError.sdkNotInitError;
  }

  mustBeLogin() {
    this.mustBeInit();
    if (!this.isLogin()) throw ResponseError.sdkNotLoginError;
  }

  async request<Name extends ChatRequestName>(
    name: Name,
    fields: ChatDraft<Name>,
  ): Promise<ChatMessage<ChatReply<Name>>> {
    this.mustBeInit();
    return (await this.client.sendRequest(fields, name)).data;
  }

  // Configuration

  async reqConfig() {
    const { userInfo, appInfo, deviceInfo = this.getDeviceInfo() } = this;
    const { config } = await this.request("ConfigReq", { userInfo, appInfo, deviceInfo });
    const chatConfig = JSON.parse(config) as ChatConfig;
    if (!chatConfig.globalConfig) throw new Error("the chat's configuration is incomplete");
    this.chatConfig = chatConfig;
    this.chatLimitMap = chatConfig.globalConfig.chatLimit;
  }

  getChannelHistoryCount(type: number) {
    return this.config.historyCount[type];
  }
}
