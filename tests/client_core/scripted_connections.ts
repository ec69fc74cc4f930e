import { fakeClock } from "#engine/clock";
import { net } from "#engine/net";
import { scheduler } from "#engine/scheduler";

/** A connection whose other side is the test. */
export class ScriptedSocket {
  onopen?: () => void;
  onerror?: (event: { type: string }) => void;
  onclose?: (event: { type: string }) => void;
  onmessage?: (event: { data: unknown }) => void;
  binaryType = "";
  sent: unknown[] = [];
  closed = false;

  constructor(readonly address: string) {}

  send(bytes: unknown) {
    this.sent.push(bytes);
  }

  close() {
    this.closed = true;
  }

  open() {
    this.onopen?.();
  }

  /** As browsers do it: an error is followed by the end. */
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

/** Every connection that the program opened, the last one last. */
export const sockets: ScriptedSocket[] = [];

net.openSocket = (address) => {
  const socket = new ScriptedSocket(address);
  sockets.push(socket);
  return socket as unknown as WebSocket;
};

export const clock = fakeClock();

/** Lets time pass, a tick of the sockets at a time. */
export function pass(seconds: number) {
  for (let ticks = Math.round(seconds * 10); ticks > 0; ticks--) {
    clock.advance(100);
    scheduler.step(0.1);
  }
}
