import { clock } from "#engine/clock";
import { Engine } from "#scripts/client_core/modules/engine";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import {
  type ChatFields,
  type ChatMessage,
  type ChatRequestName,
  type ChatResponse,
  type Long,
  toLong,
} from "#scripts/protocol/chat_codec";
import { getActivityChannelId, getGuildChannelId, getWorldChannelId } from "#scripts/protocol/chat_codes";
import { IMChannelData } from "./im_channel_data";
import { IMClient } from "./im_client";
import {
  type ChatConfig,
  type ChatLimit,
  DEFAULT_APP_INFO,
  DEFAULT_CONFIG,
  DEFAULT_HISTORY_COUNT,
  type IMConfig,
} from "./im_config";
import { IMData } from "./im_data";
import { emIMEventState, IMEvent, IMEventKeys } from "./im_emitter";
import { IMLog } from "./im_log";
import { type IMResponse, ResponseError } from "./im_response";

/** The player's data, as the game sends it to the chat. */
export interface GameUser extends Omit<ChatFields<"UserInfo">, "userId"> {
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
  userInfo?: ChatFields<"UserInfo">;
  worldChannelId = "";
  longTermActivityId = "";
  /**
   * Whether the account has logged in on another device. If so, this client doesn't reconnect, because that
   * would log out the other device.
   */
  isMutiLogin = false;
  config: IMConfig = DEFAULT_CONFIG;
  chatConfig?: ChatConfig;
  chatLimitMap?: Record<string, ChatLimit | undefined>;
  readonly chatData = new IMData((type) => this.getChannelHistoryCount(type) ?? DEFAULT_HISTORY_COUNT);
  readonly channelData = new IMChannelData();
  private client: IMClient;
  private appInfo = DEFAULT_APP_INFO;
  private deviceInfo?: ChatFields<"DeviceInfo">;
  protected loginData?: ChatMessage<"LoginResultPush">;

  // Hooks

  setupConfig(): IMConfig | undefined {
    return undefined;
  }

  setupAppInfo(): ChatFields<"AppInfo"> | undefined {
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
    this.config = this.setupConfig() ?? DEFAULT_CONFIG;
    this.appInfo = this.setupAppInfo() ?? DEFAULT_APP_INFO;
    this.appId = this.config.appId;
    this.worldChannelId = getWorldChannelId(this.appId, this.setupWorldChannelId());
    this.longTermActivityId = getActivityChannelId(this.worldChannelId);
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
    return guildId ? getGuildChannelId(this.appId, guildId) : "";
  }

  setUserInfo(user: GameUser, reconnect = false) {
    this.storeUser(this.cvtGameUser(user));
    if (reconnect && !this.isLogin()) IMLog.log("未登录不用重新连接");
    else if (reconnect) void this.connectAndNotify();
    return this;
  }

  async reqUpdateUserInfo(user: GameUser) {
    this.mustBeLogin();
    const userInfo = this.cvtGameUser(user);
    const response = await this.request("UpdateUserInfoReq", { userInfo });
    this.storeUser(userInfo);
    return response;
  }

  setupDeviceInfo(device: ChatFields<"DeviceInfo">) {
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

  private cvtGameUser(user: GameUser): ChatFields<"UserInfo"> {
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

  private storeUser(userInfo: ChatFields<"UserInfo">) {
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

  /** Checks whether the chat's connection is still alive, for example after the game has logged in again. */
  onNetworkBack() {
    this.client?.checkConnection();
  }

  reconnect() {
    if (this.isMutiLogin) return IMLog.log("多端登录不需要重连接");
    void this.connectAndNotify();
  }

  private async connectAndNotify() {
    IMEvent.emit(IMEventKeys.Reconnect, emIMEventState.Start);
    const state = await this.connectChatRoom().then(
      () => emIMEventState.Success,
      () => emIMEventState.Fail,
    );
    IMEvent.emit(IMEventKeys.Reconnect, state);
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
    fields: ChatFields<Name>,
  ): Promise<ChatMessage<ChatResponse<Name>>> {
    this.mustBeInit();
    return (await this.client.sendRequest(fields, name)).data;
  }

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
