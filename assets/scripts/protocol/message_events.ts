import { type EventName, regEvent } from "#scripts/client_core/events/event";
import type { MessageName } from "./client_protocols";

@regEvent("message frames")
class MessageFrameEvents {
  /** Bytes that went over the game socket, either way. */
  TCP_MSG_INFO: EventName<[info: { byteLength: number; receive: boolean }]>;
  /** A request was sent and nobody waits for its answer any more: the server may have done it or not. */
  ANSWER_LOST: EventName<[name: MessageName]>;
  /** An answer or push has come that this page can't read, as from services that are newer. */
  ANSWER_UNREADABLE: EventName<[name: MessageName]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends MessageFrameEvents {}
}
