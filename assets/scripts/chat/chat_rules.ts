import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataServer } from "#scripts/game_data/gamedata_server";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

/** Row of `GlobalConfigData` with the IDs of the clients in which new accounts have to wait for the chat. */
const WAITING_CLIENTS_ROW = 12061;
/** Row of `GlobalConfigData` with the number of days that new accounts have to wait. */
const WAITING_DAYS_ROW = 12062;

@regSysConfig("GameDataChat")
class ChatSwitches {
  /** Channels that show when their messages were sent. */
  showMessageTimeChannel = [emChatChannel.Activity, emChatChannel.Private];
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ChatSwitches {}
}

/** Which players have a chat, and with whom they share it. */
export class ChatRules {
  getSystemUnlock() {
    const { closeChat, chatOpenServer, chatServerOpenTime } = SystemInfo;
    const [first, last] = chatOpenServer;
    const serverId = this.getServerId();
    if (closeChat || serverId < first || serverId > last) return false;
    if (this.getServerAge() < chatServerOpenTime * TIME_ONE_DAY_MSEC) return false;
    return !this.mustWait() && SystemLock.isUnlock(SystemTargetType.START_CHAT);
  }

  /** Whether the player has to wait, because new accounts can't use the chat in some clients. */
  private mustWait() {
    const clients = ConfigLoad.GlobalConfigData.getField(WAITING_CLIENTS_ROW, "Value") ?? "";
    const ageMs = ServerTime.getServerTimeMS() - this.getUserCreateTime() * 1000;
    return (
      clients.includes(String(SystemInfo.intClientId)) &&
      ageMs < ConfigLoad.GlobalConfigData.getInt(WAITING_DAYS_ROW) * TIME_ONE_DAY_MSEC
    );
  }

  /** Whether this client uses the live servers, not those for tests. */
  isOnline() {
    return SystemInfo.loginUrl === SystemInfo.loginOnline;
  }

  getServerId() {
    return getPlayerRecord().ServerId;
  }

  /** Time when the server opened, in milliseconds. */
  getServerTime() {
    return getPlayerRecord().UgcManager?.serverOpenTime ?? 0;
  }

  private getServerAge() {
    return ServerTime.getServerTimeMS() - this.getServerTime();
  }

  /** When the account was created, in seconds. */
  getUserCreateTime() {
    return getPlayerRecord().timeManger?.CreateTime ?? 0;
  }

  /** Number of days after which a server shares its chat with neighboring servers. */
  getSwitchRegion() {
    return SystemInfo.chatSwitchRegion || 30;
  }

  /**
   * Whether this server's players only chat with each other. Once the server is older, it shares its chat
   * with neighboring servers.
   */
  isServerYoung() {
    return this.getServerAge() < this.getSwitchRegion() * TIME_ONE_DAY_MSEC;
  }

  getPartitionId(serverId: number) {
    return Math.ceil(serverId / GameDataServer.getServerCountPerRegion());
  }

  isJoinGuild() {
    return Boolean(getPlayerRecord().GuildManager?.GuildId);
  }
}
