import { net } from "#engine/net";
import { scheduler } from "#engine/scheduler";

type Handlers = Pick<WebSocket, "onopen" | "onerror" | "onclose" | "onmessage">;

const createEmptyHandlers = (): Handlers => ({ onopen: null, onerror: null, onclose: null, onmessage: null });

/**
 * Opens a socket. Browsers refuse some URLs immediately, such as an empty one, or an unencrypted one on an
 * encrypted page. The returned socket then fails later, like one whose server doesn't respond.
 */
function openSocket(address: string): WebSocket {
  try {
    return net.openSocket(address);
  } catch {
    const failedSocket = { ...createEmptyHandlers(), send() {}, close() {} } as unknown as WebSocket;
    scheduler.once(failedSocket, () => {
      failedSocket.onerror?.(new Event("error"));
      failedSocket.onclose?.(new Event("close") as CloseEvent);
    });
    return failedSocket;
  }
}

/**
 * A socket for owners that manage their own connection. Each event has a single handler: the last one that
 * was set.
 */
export class SocketTask {
  private readonly socket: WebSocket;

  constructor(address: string, dataType: BinaryType = "arraybuffer") {
    this.socket = openSocket(address);
    this.socket.binaryType = dataType;
  }

  onOpen(handler: (event: Event) => void) {
    this.socket.onopen = handler;
  }

  onError(handler: (event: Event) => void) {
    this.socket.onerror = handler;
  }

  onClose(handler: (event: CloseEvent) => void) {
    this.socket.onclose = handler;
  }

  /** Sets the handler for messages. The event's `data` contains the bytes of a frame. */
  onMessage(handler: (event: MessageEvent<ArrayBuffer>) => void) {
    this.socket.onmessage = handler;
  }

  send(bytes: Uint8Array | ArrayBuffer) {
    this.socket.send(bytes as Uint8Array<ArrayBuffer>);
  }

  /** Closes the socket. Can also be called if it is already closed. */
  close(code?: number, reason?: string) {
    this.socket.close(code, reason);
  }

  destroy() {
    Object.assign(this.socket, createEmptyHandlers());
    this.close();
  }
}
