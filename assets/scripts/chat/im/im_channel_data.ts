import type { ChannelData } from "#scripts/commons/chat/im_models";

interface JoinedChannel {
  channelType: number;
  channelId: string;
  channelData?: ChannelData;
}

/** The channels that the player has joined. A new connection starts without any. */
export class IMChannelData {
  private readonly joinedChannels = new Map<string, JoinedChannel>();

  get channelIds() {
    return [...this.joinedChannels.values()];
  }

  joinChannel(channelType: number, channelId: string, channelData?: ChannelData) {
    this.joinedChannels.set(`${channelType} ${channelId}`, { channelType, channelId, channelData });
  }

  exitChannel(channelType: number, channelId: string) {
    this.joinedChannels.delete(`${channelType} ${channelId}`);
  }

  isInChannel(channelType: number, channelId: string) {
    return this.joinedChannels.has(`${channelType} ${channelId}`);
  }

  clear() {
    this.joinedChannels.clear();
  }
}
