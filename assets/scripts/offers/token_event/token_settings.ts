import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

/** Claim state of a tier. */
export enum RewardState {
  /** The tier hasn't been reached yet. */
  NONE = 0,
  RECEIVABLE = 1,
  RECEIVED = 2,
}

@regSysConfig("TokenData")
class TokenSettings {
  /** 0 disables the event. */
  tokenPreallocationOpen = 1;
}

@regEvent("TokenData")
class TokenEvents {
  RECEIVE_REWARD: EventName<[claim: { rewardId: number; state: RewardState }]>;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TokenSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TokenEvents {}
}
