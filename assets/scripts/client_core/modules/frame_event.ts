import { type EventName, regEvent } from "#scripts/client_core/events/event";
import type { NetworkType } from "./enums";

@regEvent("Frame")
class FrameGroup {
  ON_GET_NETWORK_TYPE: EventName<[network: { networkType: NetworkType; isConnected: boolean }]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends FrameGroup {}
}
