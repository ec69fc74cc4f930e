import type { WebSocket } from "ws";
import { type ClientRequest, type Frame, readFrames, readRequest } from "#scripts/protocol/frame_codec";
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
  piecesIn: (bytes: Uint8Array) => Iterable<Piece>,
  take: (piece: Piece) => void,
) {
  function* answers(bytes: Uint8Array) {
    for (const piece of piecesIn(bytes)) yield guarded("A client's message", () => take(piece));
  }
  socket.on("message", (bytes: Buffer, isBinary: boolean) => {
    if (!isBinary) return;
    const guest = guestOf(socket);
    if (guest) guest.answer(answers(bytes));
    // Whoever talks to the services from within this process waits for his answer himself.
    else Array.from(answers(bytes));
  });
}

/** Cut as they are needed: a message may hold 70,000. */
function* framesIn(bytes: Uint8Array): Generator<Frame> {
  const broken = yield* readFrames(bytes);
  if (broken) warnOnce("A client sent bytes that are no message.");
}

function requestIn(frame: Frame) {
  try {
    return readRequest(frame);
  } catch (error) {
    warnOnce(`A client sent a message ${frame.id} that cannot be read:`, (error as Error).message);
    return undefined;
  }
}
