import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { CHAT_PAYMENT_ROW } from "#scripts/game_data/rules/unlocks";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { ChatRules } from "./chat_rules";
import type { ChatTabs } from "./chat_tabs";

const { None, World, Guild, Siege, Private, Activity } = emChatChannel;

/** Where, when and how often the player may write. Screens check this before they send a message. */
export class ChatLimits {
  /** Time of the last message by channel, in whole seconds of server time. */
  private readonly lsatSendTime = new Map<emChatChannel, number>();

  constructor(
    private readonly rules: ChatRules,
    private readonly tabs: ChatTabs,
  ) {}

  canSpeakChannel(channel: emChatChannel) {
    if (channel === Guild) return this.rules.isJoinGuild();
    if (channel === World || channel === Activity) return this.rules.getSystemUnlock();
    return channel !== Siege || this.tabs.getChannelId(Siege) !== "";
  }

  startCooldown(channel: emChatChannel) {
    this.lsatSendTime.set(channel, ServerTime.getServerTime());
  }

  /** Seconds until the player may write again. */
  getTimeLimit(channel: emChatChannel) {
    const cooldown = this.getChannelCD(channel);
    const passedSeconds = ServerTime.getServerTime() - (this.lsatSendTime.get(channel) ?? 0);
    return passedSeconds > cooldown ? 0 : cooldown - passedSeconds + 1;
  }

  getChannelCD(_channel: emChatChannel) {
    return SystemInfo.chatTimeLimit;
  }

  /** Number of messages that the player may still send today; 1 if there is no limit. */
  getCountLimit(channel: emChatChannel) {
    if (SystemInfo.chatNotLimit || channel === Private || channel === Siege) return 1;
    const { serverRemaining = 0, guildRemaining = 0 } = getPlayerRecord().UgcManager ?? {};
    if (channel === Guild) return guildRemaining;
    return [None, World, Activity].includes(channel) ? serverRemaining : 0;
  }

  /** Whether the player may not write yet. If so, a tip says how to change that. */
  checkChargeLock() {
    const paid = getPlayerRecord().PayStatsManager?.TotalPayCNY ?? 0;
    const isOpen =
      paid >= ConfigLoad.GlobalConfigData.getInt(CHAT_PAYMENT_ROW) ||
      SystemLock.isUnlock(SystemTargetType.CHAT_SPEAK);
    if (!isOpen) GF.showTip(SystemLock.getDesc(SystemTargetType.CHAT_SPEAK));
    return !isOpen;
  }
}
