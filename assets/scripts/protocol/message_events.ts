import { type EventName, regEvent } from "#scripts/client_core/events/event";

@regEvent("message frames")
class MessageFrameEvents {
  /** Bytes that went over the game socket, either way. */
  TCP_MSG_INFO: EventName<[info: { byteLength: number; receive: boolean }]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends MessageFrameEvents {}
}
