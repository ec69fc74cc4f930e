import type { RawData, WebSocket } from "ws";
import { type ClientRequest, type Frame, readRequest, splitFrames } from "#scripts/protocol/frame_codec";
import { guarded } from "./guarded";

/** So many requests of a client are answered at once; before the next ones, others have their turn. */
const AT_ONCE = 32;

/** Hears what a client sends. */
export function hear(socket: WebSocket, receive: (bytes: Uint8Array) => void) {
  socket.on("message", (data: RawData, isBinary: boolean) => {
    if (isBinary) guarded("A client's message", () => receive(data as Buffer));
  });
}

/** Hears requests to the game, one after the other. */
export function hearRequests(socket: WebSocket, answer: (request: ClientRequest) => void) {
  const waiting: Frame[] = [];
  const goOn = () => {
    for (const frame of waiting.splice(0, AT_ONCE)) {
      guarded(`Message ${frame.id}`, () => {
        const request = readRequest(frame);
        if (request) answer(request);
      });
    }
    if (waiting.length > 0) setImmediate(goOn);
    else if (socket.isPaused) socket.resume();
  };
  hear(socket, (bytes) => {
    const { frames, broken } = splitFrames(bytes);
    if (broken) console.warn(`A client sent ${bytes.length - broken.start} bytes that are no message.`);
    waiting.push(...frames);
    // Whoever has more to say than that is heard again afterwards.
    if (waiting.length > AT_ONCE) socket.pause();
    goOn();
  });
  socket.on("close", () => waiting.splice(0));
}
