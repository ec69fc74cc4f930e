import { type EventName, regEvent } from "#scripts/client_core/events/event";
import type { MessageName } from "./client_protocols";

@regEvent("message frames")
class MessageFrameEvents {
  /**
   * A message was sent over the game socket, or received over the game socket or the guild war's connection.
   */
  TCP_MSG_INFO: EventName<[info: { byteLength: number; receive: boolean }]>;
  /**
   * A request was sent, but its response was lost or can't be read. The server may or may not have carried it
   * out.
   */
  ANSWER_LOST: EventName<[name: MessageName]>;
  /** This client can't read a response or push, for example because the server is newer. */
  ANSWER_UNREADABLE: EventName<[name: MessageName]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends MessageFrameEvents {}
}
