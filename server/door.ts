import type { IncomingMessage, Server, ServerResponse } from "node:http";
import type { Socket } from "node:net";
import { Duplex } from "node:stream";
import { clock } from "#engine/clock";
import { every, guarded } from "./guarded";

/** Milliseconds for which clients are served, all of them together, before new ones are let in. */
const TURN = 10;
/** The system lets in one connection at a time: so many may come between two turns. */
const MOST_ARRIVALS = 100;
/** Milliseconds after which a long turn counts for half as long. */
const HALF_FORGOTTEN = 3000;
/** Bytes that are read at a time. Thousands of small things fit into what the system brings at once. */
const BITE = 1 << 10;
/** Bytes. Whoever has left more than that unread is not heard until he has caught up. */
const BEHIND = 1 << 20;

/** Requests that may come at once. Browsers send the next one when they have their answer. */
const MOST_REQUESTS = 2;

/** Bytes that all connections may hold together. */
const ROOM = 1 << 28;
/** Bytes that one takes by itself, and each thing that waits to be done. */
const LINE = 1 << 15;
const THING = 300;
/** An unfinished message can take so many times its length, and so much more at most, when it comes in small pieces. */
const PIECES = { times: 30, most: 1 << 16 };
/** Milliseconds between two looks at it. */
const LOOK = 100;
/** Bytes that somebody may say on a socket before he shows who he is. */
const MOST_OF_STRANGERS = 1 << 14;
/** Lines of one player: one each for the game, the chat and the war, and those that he lost and nobody misses yet. */
const MOST_LINES = 8;

/**
 * Who is served next: whoever has waited for longest, and then, for as long as that took, those whose turns are the
 * shortest. So nobody waits for ever, and whoever asks for little hardly waits at all, however many others ask for much,
 * and through however many connections.
 */
class Turns {
  /** With the longest turn of each, in the order in which they came. Whoever has used up a turn goes to the end. */
  private readonly waiting = new Map<Guest, number>();
  /** Milliseconds that belong to those whose turns are the shortest. */
  private owed = 0;
  /** Milliseconds of this turn. */
  private left = TURN;
  private isServing = false;
  private next?: NodeJS.Immediate;
  /** Somebody has come in since this was last looked at. */
  hasArrived = false;

  add(guest: Guest) {
    if (this.waiting.has(guest)) return;
    this.waiting.set(guest, guest.longest);
    if (!this.isServing) this.goOn();
  }

  remove(guest: Guest) {
    this.waiting.delete(guest);
  }

  private goOn() {
    this.isServing = true;
    while (this.left > 0 && this.waiting.size > 0) {
      const isOwed = this.owed > 0;
      const guest = isOwed ? this.briefest() : this.first();
      this.remove(guest);
      const begin = clock.steady();
      const end = begin + this.left;
      while (guest.serve() && clock.steady() < end);
      const cost = clock.steady() - begin;
      this.left -= cost;
      this.owed = isOwed ? this.owed - cost : cost;
      guest.hadTurn(cost);
    }
    this.isServing = false;
    if (!this.next) this.afterArrivals(MOST_ARRIVALS);
  }

  /** The next turn begins when all have come in who stand before the door. */
  private afterArrivals(most: number) {
    this.hasArrived = false;
    this.next = setImmediate(() => {
      if (this.hasArrived && most > 0) return this.afterArrivals(most - 1);
      this.next = undefined;
      this.left = TURN;
      if (this.waiting.size > 0) this.goOn();
    });
  }

  private first() {
    const [guest] = this.waiting.keys();
    return guest;
  }

  private briefest() {
    let [[briefest, least]] = this.waiting;
    for (const [guest, longest] of this.waiting) if (longest < least) [briefest, least] = [guest, longest];
    return briefest;
  }
}

const turns = new Turns();
const guests = new Set<Guest>();

/**
 * A connection, from the moment it is accepted. Whatever it brings, requests, frames or pieces of them, is read in its
 * turns only, a bite at a time, and not before all is done that it has brought so far.
 */
export class Guest extends Duplex {
  /** Where he comes from, until he has shown which player he is. */
  who: string | number;
  /** He speaks on a socket and has not shown who he is. */
  isStranger = false;
  /** When something last went through this connection, in or out. */
  private movedAt = clock.steady();
  /** What has come and was not read yet. */
  private rest: Buffer = Buffer.alloc(0);
  private isOver = false;
  private isReady = false;
  /** Bytes that were read since all was done that he has brought. */
  private undone = 0;
  private readonly work: (() => void)[] = [];
  private request?: IncomingMessage;
  private unanswered = 0;
  /** As if he had had most of one: he goes before those who ask for much all the time, and before nobody else. */
  private longTurn = { milliseconds: 0.7 * TURN, at: this.movedAt };

  constructor(private readonly line: Socket) {
    super();
    this.who = line.remoteAddress ?? "";
    guests.add(this);
    line.on("data", (bytes) => {
      this.movedAt = clock.steady();
      line.pause();
      this.rest = bytes;
      this.wait();
    });
    line.on("end", () => {
      this.isOver = true;
      this.wait();
    });
    line.on("timeout", () => this.emit("timeout"));
    line.on("error", (error) => this.destroy(error));
    line.on("close", () => this.destroy());
  }

  /** Bytes. */
  get holds() {
    const pieces = Math.min(PIECES.times * this.undone, PIECES.most);
    return LINE + this.undone + pieces + this.work.length * THING + this.rest.length + this.writableLength;
  }

  get idle() {
    return clock.steady() - this.movedAt;
  }

  /** Milliseconds of the longest turn that he has had lately. */
  get longest() {
    const { milliseconds, at } = this.longTurn;
    return milliseconds * 0.5 ** ((clock.steady() - at) / HALF_FORGOTTEN);
  }

  /** Does something for him in his turns, one thing after the other. */
  later(work: () => void) {
    this.work.push(work);
    this.wait();
  }

  /** Nothing more is read of him before he has his answer. */
  answering(request: IncomingMessage, response: ServerResponse) {
    this.request = request;
    if (++this.unanswered > MOST_REQUESTS) this.destroy();
    response.once("close", () => {
      if (--this.unanswered === 0) this.undone = 0;
      this.wait();
    });
  }

  /** Does one thing. False when there is nothing more for now. */
  serve() {
    // What he waited for may be done already, or he has to read first.
    if (!this.hasMore) return false;
    const next = this.work.shift();
    if (next) {
      guarded("A client's message", next);
      if (this.work.length === 0) this.undone = 0;
    } else this.bite();
    return this.hasMore;
  }

  hadTurn(milliseconds: number) {
    // Nobody can help it when one answer takes longer than a turn, as those to a login do.
    const counted = Math.min(milliseconds, TURN);
    if (counted > this.longest) this.longTurn = { milliseconds: counted, at: clock.steady() };
    this.wait();
  }

  private wait() {
    if (this.hasMore) turns.add(this);
  }

  private get hasMore() {
    if (this.destroyed || this.writableLength > BEHIND) return false;
    if (this.work.length > 0) return true;
    // The rest of a request is read before its answer can be ready.
    const isAnswered = this.unanswered === 0 || (this.unanswered === 1 && !this.request?.complete);
    return this.isReady && isAnswered && (this.rest.length > 0 || this.isOver);
  }

  private bite() {
    const bytes = this.rest.subarray(0, BITE);
    this.rest = this.rest.subarray(BITE);
    this.undone += bytes.length;
    if (this.isStranger && this.undone > MOST_OF_STRANGERS) return void this.destroy();
    this.isReady = false;
    const wantsMore = this.push(bytes.length > 0 ? bytes : null);
    if (wantsMore) this.isReady = true;
    if (this.rest.length === 0 && !this.isOver) this.line.resume();
  }

  // What streams and the web server ask of a connection

  get remoteAddress() {
    return this.line.remoteAddress;
  }

  get localAddress() {
    return this.line.localAddress;
  }

  get bytesRead() {
    return this.line.bytesRead;
  }

  setTimeout(milliseconds: number) {
    this.line.setTimeout(milliseconds);
    return this;
  }

  setNoDelay() {
    this.line.setNoDelay();
  }

  destroySoon() {
    this.end(() => this.destroy());
  }

  override _read() {
    this.isReady = true;
    this.wait();
  }

  override _write(bytes: Buffer, encoding: BufferEncoding, done: (error?: Error | null) => void) {
    this.line.write(bytes, encoding, (error) => {
      this.movedAt = clock.steady();
      done(error);
      this.wait();
    });
  }

  override _final(done: () => void) {
    this.line.end(done);
  }

  override _destroy(error: Error | null, done: (error: Error | null) => void) {
    guests.delete(this);
    turns.remove(this);
    this.work.length = 0;
    this.line.destroy();
    done(error);
  }
}

/** A player has shown who he is. Of too many lines those go that have been silent for longest. */
export function welcomeGuest(guest: Guest, player: number) {
  if (guest.who === player) return;
  guest.who = player;
  guest.isStranger = false;
  const own = [...guests].filter(({ who }) => who === player).sort((one, other) => one.idle - other.idle);
  for (const old of own.slice(MOST_LINES)) old.destroy();
}

/** While there is no room, whoever holds the most loses a line: the one that holds much and has long stood still. */
function makeRoom() {
  let held = 0;
  for (const { holds } of guests) held += holds;
  if (held <= ROOM) return;
  const all = new Map<
    string | number,
    { holds: number; lines: { guest: Guest; holds: number; weight: number }[] }
  >();
  for (const guest of guests) {
    const { who, holds, idle } = guest;
    const own = all.get(who) ?? { holds: 0, lines: [] };
    own.holds += holds;
    own.lines.push({ guest, holds, weight: holds * idle });
    all.set(who, own);
  }
  for (const { lines } of all.values()) lines.sort((one, other) => one.weight - other.weight);
  // With some to spare, or there would be no room again at the next look.
  while (held > ROOM * 0.9) {
    const most = [...all.values()].reduce((one, other) => (other.holds > one.holds ? other : one));
    const line = most.lines.pop();
    if (!line) return;
    held -= line.holds;
    most.holds -= line.holds;
    line.guest.destroy();
  }
}

/** All who come to the server come through here. */
export function keepDoor(server: Server) {
  const [serve] = server.listeners("connection");
  server.removeAllListeners("connection");
  server.on("connection", (line: Socket) => {
    turns.hasArrived = true;
    serve.call(server, new Guest(line));
  });
}

every(LOOK, "Making room", makeRoom);
