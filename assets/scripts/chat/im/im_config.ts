import type { ChatFields } from "#scripts/protocol/chat_codec";

/** The client's identity, and the address of the server. */
export interface IMAddress {
  appId: number;
  serverId: string;
  appVersion: string;
  sdkVersion: string;
  pf: string;
  /** Address of the chat server, without a trailing slash. */
  url: string;
}

export interface IMConfig extends IMAddress {
  /** Seconds between two heartbeats. */
  heartBeatDelta: number;
  /** Maximum number of messages that are loaded for a channel, by channel type. */
  historyCount: Partial<Record<number, number>>;
  /** Number of messages per request, by channel type. */
  historyRefreshCount: Partial<Record<number, number>>;
}

const getDefaultCounts = (count: number) => ({ 1: count, 2: count, [-4]: count });

export const DEFAULT_CONFIG: IMConfig = {
  appId: 666_666,
  serverId: "1",
  appVersion: "1.0",
  sdkVersion: "1.0",
  pf: "wx",
  url: "",
  heartBeatDelta: 240,
  historyCount: getDefaultCounts(100),
  historyRefreshCount: getDefaultCounts(10),
};

export const DEFAULT_APP_INFO: ChatFields<"AppInfo"> = {
  appName: "sdk-测试",
  packageName: "",
  buildVersion: 1,
  appVersion: "1.0",
};

/** Default for `historyCount`. */
export const DEFAULT_HISTORY_COUNT = 50;
/** Default for `historyRefreshCount`. */
export const DEFAULT_REFRESH_COUNT = 30;

/** Limits for the messages in a type of channel. */
export interface ChatLimit {
  lordLevel: number;
  /** Maximum length of a text. */
  characterCount: number;
  /** Seconds between two messages. */
  frequency: number;
}

/** Configuration that the server sends to its clients. */
export interface ChatConfig {
  globalConfig?: { chatLimit?: Record<string, ChatLimit | undefined> };
}
