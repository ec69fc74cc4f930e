import type { NetworkType } from "./enums";
import { type EventName, regEvent } from "./event";

@regEvent("Frame")
class FrameGroup {
  ON_GET_NETWORK_TYPE: EventName<[network: { networkType: NetworkType; isConnected: boolean }]>;
}

declare module "./event" {
  interface FrameEvents extends FrameGroup {}
}
