import { emChatChannel } from "#scripts/commons/chat/im_models";
import type { IMSdk } from "./im/im_sdk";

const { World, Guild, Private, Activity } = emChatChannel;

/** Maps the tabs of the chat to the server's channels. */
export class ChatTabs {
  constructor(private readonly sdk: IMSdk) {}

  getChannelId(channel: emChatChannel, playerId?: number) {
    if (channel === World) return this.sdk.worldChannelId;
    if (channel === Activity) return this.sdk.longTermActivityId;
    if (channel === Guild) return this.sdk.allianceId;
    return channel === Private && playerId ? this.sdk.changeGameUserIdToChatChannelId(playerId) : "";
  }

  getChannelById(channelId: string) {
    if (!channelId) return undefined;
    if (channelId.startsWith(`P${this.sdk.appId}_`)) return Private;
    return [World, Guild, Activity].find((channel) => this.getChannelId(channel) === channelId);
  }
}
