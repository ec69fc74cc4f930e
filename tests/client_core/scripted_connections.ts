import { installFakeClock } from "#engine/clock";
import { net } from "#engine/net";
import { scheduler } from "#engine/scheduler";

/** A connection whose other end is controlled by the test. */
export class ScriptedSocket {
  onopen?: () => void;
  onerror?: (event: { type: string }) => void;
  onclose?: (event: { type: string }) => void;
  onmessage?: (event: { data: unknown }) => void;
  binaryType = "";
  sentMessages: unknown[] = [];
  isClosed = false;

  constructor(readonly address: string) {}

  send(bytes: unknown) {
    this.sentMessages.push(bytes);
  }

  close() {
    this.isClosed = true;
  }

  open() {
    this.onopen?.();
  }

  /** Simulates an error. As in browsers, the connection then ends. */
  fail() {
    this.onerror?.({ type: "error" });
    this.end();
  }

  end() {
    this.onclose?.({ type: "close" });
  }

  receive(...frames: Uint8Array[]) {
    const bytes = new Uint8Array(frames.flatMap((frame) => [...frame]));
    this.onmessage?.({ data: bytes.buffer });
  }
}

/** All connections that the program has opened, the latest at the end. */
export const sockets: ScriptedSocket[] = [];

net.openSocket = (address) => {
  const socket = new ScriptedSocket(address);
  sockets.push(socket);
  return socket as unknown as WebSocket;
};

export const clock = installFakeClock();

/** Lets time pass, one tick of the sockets after another. */
export function advanceTime(seconds: number) {
  for (let ticks = Math.round(seconds * 10); ticks > 0; ticks--) {
    clock.advance(100);
    scheduler.step(0.1);
  }
}
