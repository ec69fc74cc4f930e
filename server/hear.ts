import type { RawData, WebSocket } from "ws";
import { clock } from "#engine/clock";
import { type ClientRequest, type Frame, readRequest, splitFrames } from "#scripts/protocol/frame_codec";
import { guarded, warnOnce } from "./guarded";
import { MOST_UNREAD } from "./outbox";

/** Milliseconds for which clients are answered, all of them together, before the sockets are read again. */
const TURN = 20;

/** Bytes. Whoever has left more than that unread is not heard until he has caught up: long before his line is ended. */
const BEHIND = MOST_UNREAD / 2;

/** Milliseconds between two looks at whether he has. */
const PATIENCE = 50;

/** Milliseconds after which a long turn counts for half as long. */
const HALF_FORGOTTEN = 3000;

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
  /** Milliseconds of the longest turn that he has had lately. */
  readonly longest: number;
  /** Answers one thing that he has said. False when there is nothing more for now. */
  answerNext(): boolean;
  /** He was answered for so many milliseconds. Asks for another turn, if there is more. */
  goOn(milliseconds: number): void;
}

/**
 * Who is answered next, of all who talk to any of the services: whoever has waited for longest, and then, for as long as
 * that took, those whose turns are the shortest. So nobody waits for ever, and whoever asks for little hardly waits at
 * all, however many others ask for much, and through however many sockets.
 */
class Turns {
  /** With the longest turn of each, in the order in which they came. Whoever has used up a turn goes to the end. */
  private readonly waiting = new Map<Caller, number>();
  /** Milliseconds that belong to those whose turns are the shortest. */
  private owed = 0;
  /** Milliseconds of this turn. */
  private left = TURN;
  private isAnswering = false;
  private next?: NodeJS.Immediate;

  add(caller: Caller) {
    if (this.waiting.has(caller)) return;
    this.waiting.set(caller, caller.longest);
    if (!this.isAnswering) this.goOn();
  }

  remove(caller: Caller) {
    this.waiting.delete(caller);
  }

  private goOn() {
    this.isAnswering = true;
    while (this.left > 0 && this.waiting.size > 0) {
      const isOwed = this.owed > 0;
      const caller = isOwed ? this.briefest() : this.first();
      this.remove(caller);
      const begin = clock.steady();
      const end = begin + this.left;
      while (caller.answerNext() && clock.steady() < end);
      const cost = clock.steady() - begin;
      this.left -= cost;
      this.owed = isOwed ? this.owed - cost : cost;
      caller.goOn(cost);
    }
    this.isAnswering = false;
    this.next ??= setImmediate(() => {
      this.next = undefined;
      this.left = TURN;
      if (this.waiting.size > 0) this.goOn();
    });
  }

  private first() {
    const [caller] = this.waiting.keys();
    return caller;
  }

  private briefest() {
    let [[briefest, least]] = this.waiting;
    for (const [caller, longest] of this.waiting) if (longest < least) [briefest, least] = [caller, longest];
    return briefest;
  }
}

const turns = new Turns();

/** What one client has said and nobody has answered yet. */
class Line<Piece> implements Caller {
  /** Socket messages as they came: to cut a long one takes its time, too. */
  private readonly heard: Uint8Array[] = [];
  private said: Piece[] = [];
  private pause?: NodeJS.Timeout;
  /** As if he had had a whole one: nobody gains by coming anew. */
  private longTurn = { milliseconds: TURN, at: clock.steady() };

  constructor(
    private readonly socket: WebSocket,
    private readonly piecesIn: (bytes: Uint8Array) => Piece[],
    private readonly take: (piece: Piece) => void,
  ) {
    socket.on("message", (data: RawData, isBinary: boolean) => {
      if (!isBinary) return;
      this.heard.push(data as Buffer);
      // Whoever talks to the services from within this process has no line to pause: he waits for his answer himself.
      if ("pause" in socket) this.goOn();
      else while (this.hasMore) this.answerNext();
    });
    socket.on("close", () => {
      this.heard.length = this.said.length = 0;
      clearTimeout(this.pause);
      turns.remove(this);
    });
  }

  get longest() {
    const { milliseconds, at } = this.longTurn;
    return milliseconds * 0.5 ** ((clock.steady() - at) / HALF_FORGOTTEN);
  }

  answerNext() {
    if (this.said.length === 0) this.said = this.heard.splice(0, 1).flatMap(this.piecesIn);
    const piece = this.said.shift();
    if (piece !== undefined) guarded("A client's message", () => this.take(piece));
    return this.hasMore && !this.isBehind;
  }

  private get hasMore() {
    return this.said.length + this.heard.length > 0;
  }

  private get isBehind() {
    return this.socket.bufferedAmount > BEHIND;
  }

  /** Nothing more is read of him while something waits, or while he has to catch up. */
  goOn(milliseconds = 0) {
    const { socket } = this;
    // Nobody can help it when one answer takes longer than a turn, as those to a login do.
    const counted = Math.min(milliseconds, TURN);
    if (counted > this.longest) this.longTurn = { milliseconds: counted, at: clock.steady() };
    if (this.pause) return;
    if (this.isBehind)
      this.pause = setTimeout(() => {
        this.pause = undefined;
        this.goOn();
      }, PATIENCE);
    else if (this.hasMore) turns.add(this);
    if (this.pause || this.hasMore) socket.pause();
    else if (socket.isPaused) socket.resume();
  }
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
