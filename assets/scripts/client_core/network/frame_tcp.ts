import { clock } from "#engine/clock";
import type { EventArgs, EventName } from "#scripts/client_core/events/event";
import { NotifierCenter } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { lacking } from "#scripts/client_core/phone/lacking";
import "./tcp_event";

const TAG = "[TCPClient]";

/** What the socket itself reads of a message; listeners get all of it. */
export interface SocketMessage {
  protoId: number;
  data: Record<string, unknown>;
}

/** What an edition adds: the connection itself. */
interface Transport {
  connect(url: string): void;
  close(): void;
  /** What is due every second; whoever comes back to the game need not wait for it. */
  reconnet(): void;
  sendMsg(bytes: Uint8Array): void;
  sendHeartBeat(): void;
  startCheckTimer(): void;
  stopCheckTimer(): void;
  timerSchedule(): void;
}

const TRANSPORT = [
  "connect",
  "close",
  "reconnet",
  "sendMsg",
  "sendHeartBeat",
  "startCheckTimer",
  "stopCheckTimer",
  "timerSchedule",
] satisfies (keyof Transport)[];

/** The one connection to the game server. It decides nothing about logins: whoever does follows its events. */
export class TCPInterface extends (lacking(TAG, TRANSPORT) as new () => Transport) {
  readonly CONNECT_STATUS_FAIL = 0;
  readonly CONNECT_STATUS_OK = 1;
  readonly CONNECT_STATUS_OPENING = 2;
  /** Closed on request, which the socket has yet to confirm. */
  readonly CONNECT_STATUS_CLOSING = 3;

  connectStatus: number = this.CONNECT_STATUS_FAIL;
  /** The bus of the socket: its own events, and "tcp-" with the id for each message. */
  readonly Notifier = new NotifierCenter("socket");
  /** Turns what arrives into messages. The message layer puts itself here. */
  decodeMessage: (frame: ArrayBuffer) => SocketMessage[] = (frame) => frame as unknown as SocketMessage[];
  /** The check runs: it begins with the first connection and outlives a lost one. */
  isTimerInited = false;
  /**
   * When the last news came, on the clock that nobody can set back. At 0 the silence is counted from the next
   * check on, and without a value not before the next news.
   */
  tickCountBefore: number | undefined = 0;

  constructor() {
    super();
    core.setModule("TCP", this);
  }

  isOpened() {
    return this.connectStatus === this.CONNECT_STATUS_OK;
  }

  regMsg<Event extends EventName, Owner extends object>(
    event: Event,
    handler: (this: Owner, ...args: EventArgs<Event>) => unknown,
    owner?: Owner,
  ) {
    this.Notifier.listen(event, handler, owner);
  }

  removeMessage<Owner extends object>(
    event: EventName,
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
