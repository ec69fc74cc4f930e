import type { WebSocket } from "ws";

/** What a client is told once it is kept. */
export class Outbox {
  private waiting: Uint8Array[] = [];

  /** Clients of the chat read one frame from each message; others read many. */
  constructor(
    private readonly socket: Pick<WebSocket, "send">,
    private readonly isOneByOne = false,
  ) {}

  add(frame: Uint8Array) {
    this.waiting.push(frame);
  }

  flush() {
    const frames = this.waiting.splice(0);
    if (frames.length === 0) return;
    for (const message of this.isOneByOne ? frames : [Buffer.concat(frames)]) this.socket.send(message);
  }
}
