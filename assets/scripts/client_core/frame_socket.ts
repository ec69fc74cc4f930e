import { net } from "#engine/net";

/** A socket for whoever keeps its own connection. Each event has one handler: the last one given. */
export class SocketTask {
  private readonly socket: WebSocket;

  constructor(address: string, dataType: BinaryType = "arraybuffer") {
    this.socket = net.openSocket(address);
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

  /** The event's `data` holds the bytes of a frame. */
  onMessage(handler: (event: MessageEvent<ArrayBuffer>) => void) {
    this.socket.onmessage = handler;
  }

  send(bytes: Uint8Array<ArrayBuffer> | ArrayBuffer) {
    this.socket.send(bytes);
  }

  /** A socket that is closed already takes it as well. */
  close() {
    this.socket.close();
  }

  destroy() {
    Object.assign(this.socket, { onopen: null, onerror: null, onclose: null, onmessage: null });
    this.close();
  }
}
