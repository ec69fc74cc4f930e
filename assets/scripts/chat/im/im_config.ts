import type { ChatDraft } from "#scripts/protocol/chat_codec";

/** Who talks, and with which server. */
export interface IMAddress {
  appId: number;
  serverId: string;
  appVersion: string;
  sdkVersion: string;
  pf: string;
  /** Without a slash at its end. */
  url: string;
}

export interface IMConfig extends IMAddress {
  /** Seconds. */
  heartBeatDelta: number;
  /** How many messages are loaded into a channel at most, by its type. */
  historyCount: Partial<Record<number, number>>;
  /** How many come at a time. */
  historyRefreshCount: Partial<Record<number, number>>;
}

const usualCounts = (count: number) => ({ 1: count, 2: count, [-4]: count });

export const USUAL_CONFIG: IMConfig = {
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

export const USUAL_APP: ChatDraft<"AppInfo"> = {
  appName: "sdk-测试",
  packageName: "",
  buildVersion: 1,
  appVersion: "1.0",
};

/** For types of channels that the configuration leaves out. */
export const USUAL_COUNT = 50;
export const USUAL_REFRESH_COUNT = 30;

/** What players of one kind of channel may send. */
export interface ChatLimit {
  lordLevel: number;
  /** The longest text. */
  characterCount: number;
  /** Seconds between two messages. */
  frequency: number;
}

/** What the server tells its clients. */
export interface ChatConfig {
  globalConfig?: { chatLimit?: Record<string, ChatLimit | undefined> };
}
