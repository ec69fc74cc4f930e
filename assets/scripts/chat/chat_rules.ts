import { Engine } from "#scripts/client_core/modules/engine";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataServer } from "#scripts/game_data/gamedata_server";
import { gamePlayer } from "#scripts/game_data/late_managers";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/facts/const2";
import { emChatChannelType, partitionRegion, serverRegion } from "#scripts/protocol/chat_codes";
import { IMSdk } from "./im/im_sdk";
import type { IMConfig } from "./im/im_sdk_channels";

// Rows of `GlobalConfigData`
const WAITING_CLIENTS = 12061;
const WAITING_DAYS = 12062;

@regSysConfig("GameDataChat")
class ChatSwitches {
  /** Channels whose messages tell their time. */
  showMessageTimeChannel = [emChatChannel.Activity, emChatChannel.Private];
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ChatSwitches {}
}

/** For whom there is a chat, where it is, and how its channels are called. */
export abstract class ChatRules extends IMSdk {
  // Whether there is a chat

  getSystemUnlock() {
    const { closeChat, chatOpenServer, chatServerOpenTime } = SystemInfo;
    const [first, last] = chatOpenServer;
    const serverId = this.getServerId();
    if (closeChat || serverId < first || serverId > last) return false;
    if (this.getNow() - this.getServerTime() < chatServerOpenTime * TIME_ONE_DAY_MSEC) return false;
    return !this.mustWait() && SystemLock.isUnlock(SystemTargetType.START_CHAT);
  }

  /** New accounts of some channels may not speak at once. */
  private mustWait() {
    const clients = ConfigLoad.GlobalConfigData.getField(WAITING_CLIENTS, "Value") ?? "";
    const age = this.getNow() - this.getUserCreateTime() * 1000;
    return (
      clients.includes(String(SystemInfo.intClientId)) &&
      age < ConfigLoad.GlobalConfigData.getInt(WAITING_DAYS) * TIME_ONE_DAY_MSEC
    );
  }

  isOnline() {
    return SystemInfo.loginUrl === SystemInfo.loginOnline;
  }

  getServerId() {
    return gamePlayer().ServerId;
  }

  /** When the server opened, in milliseconds. */
  getServerTime() {
    return gamePlayer().UgcManager?.serverOpenTime ?? 0;
  }

  /** Seconds. */
  getUserCreateTime() {
    return gamePlayer().timeManger?.CreateTime ?? 0;
  }

  override getNow() {
    return ServerTime.getServerTimeMS();
  }

  getSwitchRegion() {
    return SystemInfo.chatSwitchRegion || 30;
  }

  getPartitionId(serverId: number) {
    return Math.ceil(serverId / GameDataServer.getServerCountPerRegion());
  }

  isJoinGuild() {
    return Boolean(gamePlayer().GuildManager?.GuildId);
  }

  // How the chat is set up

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
      url: chatServerOnline,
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
    const isYoung = this.getNow() - this.getServerTime() < this.getSwitchRegion() * TIME_ONE_DAY_MSEC;
    const serverId = this.getServerId();
    return isYoung
      ? serverRegion(this.appId, serverId)
      : partitionRegion(this.appId, this.getPartitionId(serverId));
  }

  override enableActivityChannel() {
    return Boolean(SystemInfo.chatConfig?.enableActivityChannel);
  }

  getDeviceInfo() {
    return {
      deviceId: SystemInfo.deviceId,
      deviceName: $platform,
      deviceType: Engine.getOS(),
      systemArea: "",
      systemLang: I18N.subLang,
      systemVersion: SystemInfo.systemVersion,
    };
  }

  // Channels

  getChannelId(channel: emChatChannel, playerId?: number) {
    if (channel === emChatChannel.World) return this.worldChannelId;
    if (channel === emChatChannel.Activity) return this.longTermActivityId;
    if (channel === emChatChannel.Guild) return this.allianceId;
    if (channel !== emChatChannel.Private || !playerId) return "";
    return this.changeGameUserIdToChatChannelId(playerId);
  }

  getChannelById(channelId: string) {
    if (!channelId) return undefined;
    if (channelId.startsWith(`P${this.appId}_`)) return emChatChannel.Private;
    const { World, Guild, Activity } = emChatChannel;
    return [World, Guild, Activity].find((channel) => this.getChannelId(channel) === channelId);
  }
}
