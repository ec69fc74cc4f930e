import { scheduler } from "#engine/scheduler";
import { SocketTask } from "#scripts/client_core/network/frame_socket";

export enum emWsReadyState {
  OPEN = 1,
  CLOSING = 2,
  CLOSED = 3,
  FAIL = 4,
}

type Handler = (event?: unknown) => void;
export type OnFrame = (bytes: Uint8Array) => void;

const doNothing = () => {};

/** A connection that notices when the server stops responding. Each platform opens it in its own way. */
export abstract class IMSocketBase {
  /** Undefined before the first event. */
  wsReadyState?: emWsReadyState;
  private openHandler: Handler = doNothing;
  private closeHandler: Handler = doNothing;
  private errorHandler: Handler = doNothing;
  private frameHandler: OnFrame = doNothing;
  private timeoutHandler: Handler = doNothing;

  /** `timeOutDelta` is the number of seconds without a frame after which sent data counts as lost. */
  constructor(readonly timeOutDelta: number) {}

  protected abstract openSocket(url: string): void;
  protected abstract sendBytes(bytes: Uint8Array): void;
  protected abstract closeSocket(code?: number, reason?: string): void;

  connect(url: string, open: Handler, close: Handler, error: Handler, message: OnFrame, timeOut: Handler) {
    this.openHandler = open;
    this.closeHandler = close;
    this.errorHandler = error;
    this.frameHandler = message;
    this.timeoutHandler = timeOut;
    this.startSendTimeOut();
    this.openSocket(url);
  }

  send(bytes: Uint8Array) {
    this.startSendTimeOut();
    this.sendBytes(bytes);
  }

  close(code?: number, reason?: string) {
    this.wsReadyState = emWsReadyState.CLOSING;
    this.closeSocket(code, reason);
  }

  isOpen() {
    return this.wsReadyState === emWsReadyState.OPEN;
  }

  /** Ignores all further events of the socket. */
  release() {
    this.openHandler =
      this.closeHandler =
      this.errorHandler =
      this.frameHandler =
      this.timeoutHandler =
        doNothing;
    scheduler.unscheduleAll(this);
  }

  onOpen(event?: unknown) {
    this.wsReadyState = emWsReadyState.OPEN;
    this.openHandler(event);
  }

  onClose(event?: unknown) {
    this.wsReadyState = emWsReadyState.CLOSED;
    this.clearSendTimeOut();
    this.closeHandler(event);
  }

  onError(event?: unknown) {
    this.wsReadyState = emWsReadyState.FAIL;
    this.errorHandler(event);
  }

  onMessage(bytes: Uint8Array) {
    this.clearSendTimeOut();
    this.wsReadyState = emWsReadyState.OPEN;
    this.frameHandler(bytes);
  }

  private startSendTimeOut() {
    scheduler.once(this, this.onTimeout, this.timeOutDelta);
  }

  private clearSendTimeOut() {
    scheduler.unschedule(this, this.onTimeout);
  }

  private onTimeout() {
    this.timeoutHandler();
  }
}

/** The connection in browsers and in the web views of phones. */
export class IMWebsocketWeb extends IMSocketBase {
  private ws?: SocketTask;

  protected openSocket(url: string) {
    this.ws = new SocketTask(url);
    this.ws.onOpen((event) => this.onOpen(event));
    this.ws.onClose((event) => this.onClose(event));
    this.ws.onError((event) => this.onError(event));
    this.ws.onMessage(({ data }) => this.onMessage(new Uint8Array(data)));
  }

  protected sendBytes(bytes: Uint8Array) {
    this.ws?.send(bytes);
  }

  protected closeSocket(code?: number, reason?: string) {
    this.ws?.close(code, reason);
  }
}
