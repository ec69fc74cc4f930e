import type { WebSocket } from "ws";
import { type ClientRequest, type Frame, readRequest, splitFrames } from "#scripts/protocol/frame_codec";
import { guarded, warnOnce } from "./guarded";
import { guestOf } from "./http";

/** Hears what a client sends, one message after the other. */
export const hear = (socket: WebSocket, receive: (bytes: Uint8Array) => void) =>
  hearPieces(socket, (bytes) => [bytes], receive);

/** Hears requests to the game. A message may hold many. */
export const hearRequests = (socket: WebSocket, answer: (request: ClientRequest) => void) =>
  hearPieces(socket, framesIn, (frame) => {
    const request = requestIn(frame);
    if (request) answer(request);
  });

function hearPieces<Piece>(
  socket: WebSocket,
  piecesIn: (bytes: Uint8Array) => Piece[],
  take: (piece: Piece) => void,
) {
  socket.on("message", (bytes: Buffer, isBinary: boolean) => {
    if (!isBinary) return;
    const guest = guestOf(socket);
    for (const piece of piecesIn(bytes))
      if (guest) guest.later(() => take(piece));
      // Whoever talks to the services from within this process waits for his answer himself.
      else guarded("A client's message", () => take(piece));
  });
}

function framesIn(bytes: Uint8Array): Frame[] {
  const { frames, broken } = splitFrames(bytes);
  if (broken) warnOnce("A client sent bytes that are no message.");
  return frames;
}

function requestIn(frame: Frame) {
  try {
    return readRequest(frame);
  } catch (error) {
    warnOnce(`A client sent a message ${frame.id} that cannot be read:`, (error as Error).message);
    return undefined;
  }
}
