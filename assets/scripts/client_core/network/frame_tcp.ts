import { clock } from "#engine/clock";
import type { AnyEvent, EventArgs } from "#scripts/client_core/events/event";
import { NotifierCenter } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { createUnsupportedService } from "#scripts/client_core/phone/unsupported_service";
import "./tcp_event";

const TAG = "[TCPClient]";

/** Fields that the socket itself reads. Listeners receive the whole message. */
export interface SocketMessage {
  protoId: number;
  data: Record<string, unknown>;
}

/** Operations of the game socket that each platform implements. */
interface Transport {
  connect(url: string): void;
  close(): void;
  /**
   * Checks the connection, and reopens it if it is lost. Called every second, and when the player returns to
   * the game.
   */
  reconnet(): void;
  sendMsg(bytes: Uint8Array): void;
  sendHeartBeat(): void;
  startCheckTimer(): void;
  stopCheckTimer(): void;
  timerSchedule(): void;
}

const TRANSPORT_METHODS = [
  "connect",
  "close",
  "reconnet",
  "sendMsg",
  "sendHeartBeat",
  "startCheckTimer",
  "stopCheckTimer",
  "timerSchedule",
] satisfies (keyof Transport)[];

/** The connection to the game server. It doesn't handle logins: the login code listens to its events. */
export class TCPInterface extends (createUnsupportedService(TAG, TRANSPORT_METHODS) as new () => Transport) {
  readonly CONNECT_STATUS_FAIL = 0;
  readonly CONNECT_STATUS_OK = 1;
  readonly CONNECT_STATUS_OPENING = 2;
  /** Closed on request, but not yet confirmed by the socket. */
  readonly CONNECT_STATUS_CLOSING = 3;

  connectStatus: number = this.CONNECT_STATUS_FAIL;
  /**
   * Event bus of the socket: for its own events, and for each message as "tcp-" followed by the message's ID.
   */
  readonly Notifier = new NotifierCenter("socket");
  /** Decodes a frame into messages. Set by the message layer. */
  decodeMessage: (frame: ArrayBuffer) => SocketMessage[] = (frame) => frame as unknown as SocketMessage[];
  /**
   * Whether the timer that checks the connection is running. It starts with the first connection, continues
   * after a connection is lost, and stops when the socket is closed on request.
   */
  isTimerInited = false;
  /**
   * Time of the last message by the monotonic clock, in milliseconds. With 0 the silence is measured from the
   * next check, with undefined from the next message.
   */
  tickCountBefore: number | undefined = 0;

  constructor() {
    super();
    core.setModule("TCP", this);
  }

  isOpened() {
    return this.connectStatus === this.CONNECT_STATUS_OK;
  }

  regMsg<Event extends AnyEvent, Owner extends object>(
    event: Event,
    handler: (this: Owner, ...args: EventArgs<Event>) => unknown,
    owner?: Owner,
  ) {
    this.Notifier.listen(event, handler, owner);
  }

  removeMessage<Owner extends object>(
    event: AnyEvent,
    handler: (this: Owner, ...args: never[]) => unknown,
    owner?: Owner,
  ) {
    this.Notifier.ignore(event, handler, owner);
  }

  clearTickCountBefore() {
    this.tickCountBefore = 0;
  }

  updateTickCountBefore() {
    if (!this.isOpened()) return;
    this.tickCountBefore = clock.steady();
    core.SDK.closeLoading();
  }
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    TCP: TCPInterface;
  }
}
