import type { ChannelData } from "#scripts/commons/chat/im_models";

interface JoinedChannel {
  channelType: number;
  channelId: string;
  channelData?: ChannelData;
}

/** The channels that the player has joined. A new connection starts without any. */
export class IMChannelData {
  private readonly joined = new Map<string, JoinedChannel>();

  get channelIds() {
    return [...this.joined.values()];
  }

  joinChannel(channelType: number, channelId: string, channelData?: ChannelData) {
    this.joined.set(`${channelType} ${channelId}`, { channelType, channelId, channelData });
  }

  exitChannel(channelType: number, channelId: string) {
    this.joined.delete(`${channelType} ${channelId}`);
  }

  isInChannel(channelType: number, channelId: string) {
    return this.joined.has(`${channelType} ${channelId}`);
  }

  clear() {
    this.joined.clear();
  }
}
