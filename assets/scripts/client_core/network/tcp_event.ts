import { type EventName, regEvent } from "#scripts/client_core/events/event";
import type { SocketMessage } from "./frame_tcp";

/** Events of the game socket. */
@regEvent("server connect")
class TCPEvents {
  LOGIN_FAIL: EventName;
  TCP_OPENED: EventName;
  TCP_SEND: EventName<[sent: { data: unknown }]>;
  TCP_RECEIVE: EventName<[received: { data: SocketMessage[] }]>;
  /** The server ends the connection. */
  TCP_LOGOUT: EventName<[data: Record<string, unknown>]>;
  /** The connection is open but silent. Triggered every second. */
  TCP_TIMEOUT: EventName;
  TCP_ERROR: EventName;
  TCP_CLOSE: EventName;
  /** The server closed the connection because a message was too long. `TCP_CLOSE` follows. */
  TCP_REFUSED: EventName;
  TCP_SEND_HEARTBEAT: EventName;
  TCP_RECONNECT: EventName;
  /** The connection is still lost. Triggered every five seconds. */
  TCP_ERROR_TIMEOUT: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TCPEvents {}
}
