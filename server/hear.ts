import type { RawData, WebSocket } from "ws";
import { type ClientRequest, type Frame, readRequest, splitFrames } from "#scripts/protocol/frame_codec";
import { guarded, warnOnce } from "./guarded";

/** So much of what a client says is answered at once; before the rest, others have their turn. */
const AT_ONCE = 32;

/** Bytes. Whoever has left more than that unread is not heard until he has caught up. */
const MOST_UNREAD = 1 << 20;

/** Milliseconds between two looks at whether he has. */
const PATIENCE = 50;

/** Hears what a client sends, one message after the other. */
export const hear = (socket: WebSocket, receive: (bytes: Uint8Array) => void) =>
  hearInTurn(socket, (bytes) => [bytes], receive);

/** Hears requests to the game. A message may hold many. */
export const hearRequests = (socket: WebSocket, answer: (request: ClientRequest) => void) =>
  hearInTurn(socket, framesIn, (frame) => {
    const request = requestIn(frame);
    if (request) answer(request);
  });

function hearInTurn<Piece>(
  socket: WebSocket,
  piecesIn: (bytes: Uint8Array) => readonly Piece[],
  take: (piece: Piece) => void,
) {
  const waiting: Piece[] = [];
  let pause: NodeJS.Timeout | undefined;
  const isBehind = () => socket.bufferedAmount > MOST_UNREAD;
  const goOn = () => {
    pause = undefined;
    const turn = waiting.splice(0, AT_ONCE);
    while (turn.length > 0 && !isBehind()) {
      const [piece] = turn.splice(0, 1);
      guarded("A client's message", () => take(piece));
    }
    waiting.unshift(...turn);
    if (waiting.length > 0 || isBehind()) {
      socket.pause();
      pause = setTimeout(goOn, isBehind() ? PATIENCE : 0);
    } else if (socket.isPaused) socket.resume();
  };
  socket.on("message", (data: RawData, isBinary: boolean) => {
    if (!isBinary) return;
    for (const piece of piecesIn(data as Buffer)) waiting.push(piece);
    // What was on its way when we stopped listening waits, too.
    if (!pause) goOn();
  });
  socket.on("close", () => {
    waiting.length = 0;
    clearTimeout(pause);
  });
}

function framesIn(bytes: Uint8Array): readonly Frame[] {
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
