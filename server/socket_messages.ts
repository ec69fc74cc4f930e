import type { WebSocket } from "ws";
import { type ClientRequest, type Frame, readFrames, readRequest } from "#scripts/protocol/frame_codec";
import { getConnection } from "./http";
import { runSafely, warnDaily } from "./run_safely";

/** Calls `receive` for each message of the client, in order. */
export const receiveMessages = (socket: WebSocket, receive: (bytes: Uint8Array) => void) =>
  receiveParts(socket, (bytes) => [bytes], receive);

/** Calls `handle` for each request to the game. A message may hold many. */
export const receiveRequests = (socket: WebSocket, handle: (request: ClientRequest) => void) =>
  receiveParts(socket, splitFrames, (frame) => {
    const request = decodeRequest(frame);
    if (request) handle(request);
  });

function receiveParts<Piece>(
  socket: WebSocket,
  split: (bytes: Uint8Array) => Iterable<Piece>,
  handle: (piece: Piece) => void,
) {
  function* handleMessages(bytes: Uint8Array) {
    for (const piece of split(bytes)) yield runSafely("Handling a client's message", () => handle(piece));
  }
  socket.on("message", (bytes: Buffer, isBinary: boolean) => {
    if (!isBinary) return;
    const connection = getConnection(socket);
    if (connection) connection.addMessage(handleMessages(bytes));
    // A client within this process has no connection that takes turns, so it is answered immediately.
    else Array.from(handleMessages(bytes));
  });
}

/** Lazy, because a message may hold 70,000 frames. */
function* splitFrames(bytes: Uint8Array): Generator<Frame> {
  const broken = yield* readFrames(bytes);
  if (broken) warnDaily("A client sent data that is not a valid message.");
}

function decodeRequest(frame: Frame) {
  try {
    return readRequest(frame);
  } catch (error) {
    warnDaily(`A client's message ${frame.id} cannot be decoded:`, (error as Error).message);
    return undefined;
  }
}
