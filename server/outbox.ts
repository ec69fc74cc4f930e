import type { WebSocket } from "ws";

/**
 * Bytes. A client who has left more than that unread is gone, or means harm: his line is ended, and he comes back to
 * everything as it is then. What he has asked for himself does not get so far, since he is not heard before he has read.
 */
export const MOST_UNREAD = 1 << 21;

/** What a client is told once it is kept. */
export class Outbox {
  private waiting: Uint8Array[] = [];

  /** Clients of the chat read one frame from each message; others read many. */
  constructor(
    private readonly socket: Pick<WebSocket, "send" | "bufferedAmount" | "terminate">,
    private readonly isOneByOne = false,
  ) {}

  add(frame: Uint8Array) {
    this.waiting.push(frame);
  }

  /** Nothing of what still waits has happened. */
  clear() {
    this.waiting = [];
  }

  flush() {
    const frames = this.waiting;
    if (frames.length === 0) return;
    this.waiting = [];
    // Looked at before: one long answer alone ends no line.
    if (this.socket.bufferedAmount > MOST_UNREAD) return this.socket.terminate();
    for (const message of this.isOneByOne ? frames : [Buffer.concat(frames)]) this.socket.send(message);
  }
}
