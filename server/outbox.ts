import type { WebSocket } from "ws";

/**
 * Maximum number of unread bytes. A client with more has gone or is malicious, so it is disconnected, and
 * gets the current state when it reconnects. Responses to its own requests never add up to this, since a
 * client isn't served while it is behind.
 */
export const MAX_UNREAD_BYTES = 1 << 21;

/** Holds messages for a client until the related changes are saved. */
export class Outbox {
  private pendingFrames: Uint8Array[] = [];

  constructor(
    private readonly socket: Pick<WebSocket, "send" | "bufferedAmount" | "terminate">,
    /**
     * Whether each frame needs a socket message of its own, as in the chat. Other clients accept many in one.
     */
    private readonly sendsSeparately = false,
  ) {}

  add(frame: Uint8Array) {
    this.pendingFrames.push(frame);
  }

  /** Drops the waiting messages, because the related changes were undone. */
  clear() {
    this.pendingFrames = [];
  }

  flush() {
    const frames = this.pendingFrames;
    if (frames.length === 0) return;
    this.pendingFrames = [];
    // Check this before sending, so that a single long response doesn't close the connection.
    if (this.socket.bufferedAmount > MAX_UNREAD_BYTES) return this.socket.terminate();
    for (const message of this.sendsSeparately ? frames : [Buffer.concat(frames)]) this.socket.send(message);
  }
}
