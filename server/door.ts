import type { IncomingMessage, Server, ServerResponse } from "node:http";
import type { Socket } from "node:net";
import { Duplex } from "node:stream";
import { clock } from "#engine/clock";
import { homeOf } from "./callers";
import { every } from "./guarded";
import { MOST_UNREAD } from "./outbox";
import { type Customer, LongestTurn, turns } from "./turns";

/** Bytes that are read at a time. Thousands of small things fit into what the system brings at once. */
const BITE = 1 << 10;
/** Bytes. Whoever has left more than that unread is not heard until he has caught up: long before his line is ended. */
const BEHIND = MOST_UNREAD / 2;

/** Bytes that all connections may hold together. */
const ROOM = 1 << 28;
/** Milliseconds between two looks at it. */
const LOOK = 100;
/** Bytes that a connection takes by itself, each bite that lies about, and each message that waits for its answer. */
const COST = { line: 1 << 15, bite: 300, message: 500 };
/** A message in many small pieces takes so many times its length, and so much more at most: no more pieces are read. */
const IN_PIECES = { times: 30, most: 1 << 16 };

/** Bytes that somebody may say on a socket before he shows who he is. */
const MOST_OF_STRANGERS = 1 << 14;
/** Lines of one player: one each for the game, the chat and the war, and those that he lost and nobody misses yet. */
const MOST_LINES = 8;

const guests = new Set<Guest>();

/**
 * A connection, from the moment it is accepted, as the web server and its sockets see it. Whatever it brings, requests,
 * frames or pieces of them, is read in its turns only, a bite at a time, and not before all is done that came before.
 */
export class Guest extends Duplex implements Customer {
  /** Where he comes from, until he has shown which player he is. */
  who: string | number;
  readonly longestTurn = new LongestTurn();
  /** When something last came from him. What goes out says little of a line: dead ones swallow it for a while. */
  heardAt = clock.steady();
  /** When something last went through this connection, in or out. */
  private movedAt = this.heardAt;
  /** What has come and was not read yet. */
  private unread: Buffer = Buffer.alloc(0);
  /** He has said all that he wanted to. */
  private isOver = false;
  /** Whoever reads him wants more. */
  private isWanted = false;
  /** Bytes of what was read and is not done yet, with all that they cost. */
  private undone = 0;
  private readonly messages: Iterator<unknown>[] = [];
  /** What he has asked the web server for. */
  private request?: IncomingMessage;
  /** Bytes of its body that are still to be read, if it has told them. */
  private body = 0;
  private isOnSocket = false;

  constructor(private readonly line: Socket) {
    super();
    this.who = homeOf(line.remoteAddress ?? "");
    guests.add(this);
    line.on("data", (bytes) => {
      this.heardAt = this.movedAt = clock.steady();
      line.pause();
      this.unread = bytes;
      this.queueUp();
    });
    line.on("end", () => {
      this.isOver = true;
      this.queueUp();
    });
    line.on("timeout", () => this.emit("timeout"));
    line.on("error", (error) => this.destroy(error));
    line.on("close", () => this.destroy());
  }

  /** He speaks on a socket and has not shown who he is. */
  get isStranger() {
    return this.isOnSocket && typeof this.who === "string";
  }

  /** Bytes of memory, or a little more. */
  get holds() {
    const inPieces = Math.min(IN_PIECES.times * this.undone, IN_PIECES.most);
    const waiting = this.messages.length * COST.message + this.unread.length + this.writableLength;
    return COST.line + this.undone + inPieces + waiting;
  }

  /** Milliseconds. */
  get idle() {
    return clock.steady() - this.movedAt;
  }

  get isWaiting() {
    if (this.destroyed || this.writableLength > BEHIND) return false;
    return this.messages.length > 0 || this.canRead;
  }

  private get canRead() {
    // What follows a whole request has to wait for its answer.
    if (this.request?.complete) return false;
    return this.isWanted && (this.unread.length > 0 || this.isOver);
  }

  serve() {
    const [message] = this.messages;
    if (!message) return this.bite();
    if (message.next().done) this.messages.shift();
    if (this.messages.length === 0) this.undone = 0;
  }

  /** Answers a message in his turns, one step after the other. */
  answer(steps: Iterator<unknown>) {
    this.messages.push(steps);
    this.queueUp();
  }

  /** Phones may ask for the next thing before they have their answer: nothing of that is read until then. */
  noteRequest(request: IncomingMessage, response: ServerResponse) {
    this.request = request;
    this.body = Number(request.headers["content-length"] ?? 0);
    response.once("close", () => {
      this.request = undefined;
      this.undone = 0;
      this.queueUp();
    });
  }

  /** He makes no more requests: what he says from now on are messages. */
  openSocket() {
    this.isOnSocket = true;
    this.undone = 0;
  }

  private queueUp() {
    if (this.isWaiting) turns.add(this);
  }

  /** Never holds the end of one request and something of the next: each ends with a line, or with the body it told. */
  private get nextBite() {
    if (this.isOnSocket) return BITE;
    if (this.body > 0) return Math.min(this.body, BITE);
    return this.unread.subarray(0, BITE).indexOf("\n") + 1 || BITE;
  }

  private bite() {
    const bytes = this.unread.subarray(0, this.nextBite);
    this.unread = this.unread.subarray(bytes.length);
    if (this.body > 0) this.body -= bytes.length;
    this.undone += bytes.length + COST.bite;
    if (this.isStranger && this.undone > MOST_OF_STRANGERS) return void this.destroy();
    this.isWanted = this.push(bytes.length > 0 ? bytes : null);
    if (this.unread.length === 0 && !this.isOver) this.line.resume();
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
    this.isWanted = true;
    this.queueUp();
  }

  override _write(chunk: Buffer, _encoding: BufferEncoding, done: (error?: Error | null) => void) {
    this._writev([{ chunk }], done);
  }

  /** All at once: each part would travel by itself otherwise. */
  override _writev(parts: { chunk: Buffer }[], done: (error?: Error | null) => void) {
    const bytes = parts.length === 1 ? parts[0].chunk : Buffer.concat(parts.map(({ chunk }) => chunk));
    this.line.write(bytes, (error) => {
      this.movedAt = clock.steady();
      done(error);
      this.queueUp();
    });
  }

  override _final(done: () => void) {
    this.line.end(done);
  }

  override _destroy(error: Error | null, done: (error: Error | null) => void) {
    guests.delete(this);
    turns.remove(this);
    this.messages.length = 0;
    this.line.destroy();
    done(error);
  }
}

/** A player has shown who he is. Of too many lines those go that have been silent for longest. */
export function welcomeGuest(guest: Guest, player: number) {
  if (guest.who === player) return;
  guest.who = player;
  const own = [...guests]
    .filter(({ who }) => who === player)
    .sort((one, other) => other.heardAt - one.heardAt);
  for (const old of own.slice(MOST_LINES)) old.destroy();
}

/** While there is no room, whoever holds the most loses a line: the one that holds much and has long stood still. */
export function makeRoom(room = ROOM) {
  let held = 0;
  for (const { holds } of guests) held += holds;
  if (held <= room) return;
  const shares = new Map<Guest["who"], { holds: number; lines: Heavy[] }>();
  for (const guest of guests) {
    const { who, holds, idle } = guest;
    const share = shares.get(who) ?? { holds: 0, lines: [] };
    shares.set(who, share);
    share.holds += holds;
    share.lines.push({ guest, holds, weight: holds * idle });
  }
  for (const { lines } of shares.values()) lines.sort((one, other) => one.weight - other.weight);
  while (held > room) {
    const largest = [...shares.values()].reduce((one, other) => (other.holds > one.holds ? other : one));
    const { guest, holds } = largest.lines.pop() as Heavy;
    held -= holds;
    largest.holds -= holds;
    guest.destroy();
  }
}

interface Heavy {
  guest: Guest;
  holds: number;
  weight: number;
}

/** All who come to the server come through here: it serves guests in place of their plain connections. */
export function keepDoor(server: Server) {
  const [serve] = server.listeners("connection");
  server.removeAllListeners("connection");
  server.on("connection", (line: Socket) => {
    turns.noteArrival();
    serve.call(server, new Guest(line));
  });
}

every(LOOK, "Making room", () => makeRoom());
