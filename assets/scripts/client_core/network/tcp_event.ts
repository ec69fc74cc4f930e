import { type EventName, regEvent } from "#scripts/client_core/events/event";

/** The life of the game socket. */
@regEvent("server connect")
class TCPEvents {
  LOGIN_FAIL: EventName;
  TCP_OPENED: EventName<[]>;
  TCP_SEND: EventName;
  TCP_RECEIVE: EventName;
  /** The server ends the connection. */
  TCP_LOGOUT: EventName<[data: Record<string, unknown>]>;
  /** Open, but silent; told every second. */
  TCP_TIMEOUT: EventName<[]>;
  TCP_ERROR: EventName<[]>;
  TCP_CLOSE: EventName<[]>;
  /** The server has ended the connection over a message that was too long for it; `TCP_CLOSE` follows. */
  TCP_REFUSED: EventName<[]>;
  TCP_SEND_HEARTBEAT: EventName;
  TCP_RECONNECT: EventName<[]>;
  /** Still not open again; told every fifth second. */
  TCP_ERROR_TIMEOUT: EventName<[]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TCPEvents {}
}
