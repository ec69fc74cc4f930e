import type { RawData, WebSocket } from "ws";
import { clock } from "#engine/clock";
import { type ClientRequest, type Frame, readRequest, splitFrames } from "#scripts/protocol/frame_codec";
import { guarded, warnOnce } from "./guarded";

/** Milliseconds for which clients are answered, all of them together, before the sockets are read again. */
const TURN = 20;

/** Bytes. Whoever has left more than that unread is not heard until he has caught up. */
const MOST_UNREAD = 1 << 20;

/** Milliseconds between two looks at whether he has. */
const PATIENCE = 50;

/** Hears what a client sends, one message after the other. */
export const hear = (socket: WebSocket, receive: (bytes: Uint8Array) => void) =>
  void new Line(socket, (bytes) => [bytes], receive);

/** Hears requests to the game. A message may hold many. */
export const hearRequests = (socket: WebSocket, answer: (request: ClientRequest) => void) =>
  void new Line(socket, framesIn, (frame) => {
    const request = requestIn(frame);
    if (request) answer(request);
  });

/** Somebody who talks to the services, whichever it is. */
interface Caller {
  /** Whether he has said more than one thing that is not answered yet. */
  readonly asksForMuch: boolean;
  /** Answers one thing that he has said. False when there is nothing more for now. */
  answerNext(): boolean;
  /** Asks for another turn, if there is more. */
  goOn(): void;
}

/**
 * Who is answered next, of all who talk to any of the services: in the order in which they came, and whoever has used up a
 * turn goes to the end. Those who ask for much at once wait in a line of their own, however many sockets they have, and
 * the two lines take turns.
 */
class Turns {
  private readonly brief = new Set<Caller>();
  private readonly long = new Set<Caller>();
  private isLongNext = false;
  /** Milliseconds of this turn. */
  private left = TURN;
  private isAnswering = false;
  private next?: NodeJS.Immediate;

  add(caller: Caller) {
    if (this.brief.has(caller) || this.long.has(caller)) return;
    (caller.asksForMuch ? this.long : this.brief).add(caller);
    if (!this.isAnswering) this.goOn();
  }

  remove(caller: Caller) {
    this.brief.delete(caller);
    this.long.delete(caller);
  }

  private goOn() {
    this.isAnswering = true;
    while (this.left > 0) {
      const caller = this.first();
      if (!caller) break;
      this.remove(caller);
      let hasMore = true;
      while (hasMore && this.left > 0) {
        const begin = clock.steady();
        hasMore = caller.answerNext();
        this.left -= clock.steady() - begin;
      }
      caller.goOn();
    }
    this.isAnswering = false;
    this.next ??= setImmediate(() => {
      this.next = undefined;
      this.left = TURN;
      if (this.brief.size + this.long.size > 0) this.goOn();
    });
  }

  private first() {
    this.isLongNext = !this.isLongNext;
    const [[brief], [long]] = [this.brief, this.long];
    return this.isLongNext ? (long ?? brief) : (brief ?? long);
  }
}

const turns = new Turns();

/** What one client has said and nobody has answered yet. */
class Line<Piece> implements Caller {
  private readonly said: Piece[] = [];
  private pause?: NodeJS.Timeout;

  constructor(
    private readonly socket: WebSocket,
    piecesIn: (bytes: Uint8Array) => readonly Piece[],
    private readonly take: (piece: Piece) => void,
  ) {
    socket.on("message", (data: RawData, isBinary: boolean) => {
      if (!isBinary) return;
      for (const piece of piecesIn(data as Buffer)) this.said.push(piece);
      // Whoever talks to the services from within this process has no line to pause: he waits for his answer himself.
      if ("pause" in socket) this.goOn();
      else while (this.said.length > 0) this.answerNext();
    });
    socket.on("close", () => {
      this.said.length = 0;
      clearTimeout(this.pause);
      turns.remove(this);
    });
  }

  get asksForMuch() {
    return this.said.length > 1;
  }

  answerNext() {
    const [piece] = this.said.splice(0, 1);
    guarded("A client's message", () => this.take(piece));
    return this.said.length > 0 && !this.isBehind;
  }

  private get isBehind() {
    return this.socket.bufferedAmount > MOST_UNREAD;
  }

  /** Nothing more is read of him while something waits, or while he has to catch up. */
  goOn() {
    const { socket, said } = this;
    if (this.pause) return;
    if (this.isBehind)
      this.pause = setTimeout(() => {
        this.pause = undefined;
        this.goOn();
      }, PATIENCE);
    else if (said.length > 0) turns.add(this);
    if (this.pause || said.length > 0) socket.pause();
    else if (socket.isPaused) socket.resume();
  }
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
