import type { IncomingMessage, Server, ServerResponse } from "node:http";
import type { Socket } from "node:net";
import { Duplex } from "node:stream";
import { clock } from "#engine/clock";
import { homeOf } from "./callers";
import { every } from "./guarded";
import { MOST_UNREAD } from "./outbox";
import { type Customer, LongestTurn, turns } from "./turns";

/** Bytes that are read at a time. The system may deliver thousands of small messages in one go. */
const BITE = 1 << 10;
/** Bytes. A client with more unread output isn't served until it has caught up. */
const BEHIND = MOST_UNREAD / 2;

/** Maximum number of bytes that all connections may hold together. */
const ROOM = 1 << 28;
/** Milliseconds between two checks of that limit. */
const LOOK = 100;
/** Overhead in bytes of a connection, of a buffered chunk, and of a message that waits for its response. */
const COST = { line: 1 << 15, bite: 300, message: 500 };
/**
 * Extra bytes held for a message in many small fragments: `times` its length, but at most `most`, because the
 * number of fragments is limited.
 */
const IN_PIECES = { times: 30, most: 1 << 16 };

/** Maximum number of bytes that a client may send on a socket before it identifies itself. */
const MOST_OF_STRANGERS = 1 << 14;
/**
 * Maximum number of connections per player: one each for the game, the chat and the war, and lost ones that
 * haven't timed out yet.
 */
const MOST_LINES = 8;

const guests = new Set<Guest>();

/**
 * A client's connection from the moment it is accepted, as the web server and its sockets see it. All
 * incoming data, such as requests and frames, is read in the client's turns only, one chunk at a time, and
 * not before everything before it has been handled.
 */
export class Guest extends Duplex implements Customer {
  /** The client's address, or the player ID once the client has identified itself. */
  who: string | number;
  readonly longestTurn = new LongestTurn();
  /** When data last arrived. Outgoing data says little: a dead connection accepts it for a while. */
  heardAt = clock.steady();
  /** Time when data last passed through this connection, in or out. */
  private movedAt = this.heardAt;
  /** Received bytes that weren't read yet. */
  private unread: Buffer = Buffer.alloc(0);
  /** The client has closed its side of the connection. */
  private isOver = false;
  /** The reader of this stream is waiting for more data. */
  private isWanted = false;
  /** Bytes that were read but not handled yet, with their overhead. */
  private undone = 0;
  private readonly messages: Iterator<unknown>[] = [];
  /** The HTTP request under way. */
  private request?: IncomingMessage;
  /** Remaining bytes of its body, if its length was stated. */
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

  /** Whether the client has opened a socket, but hasn't identified itself. */
  get isStranger() {
    return this.isOnSocket && typeof this.who === "string";
  }

  /** Memory use in bytes, rounded up. */
  get holds() {
    const inPieces = Math.min(IN_PIECES.times * this.undone, IN_PIECES.most);
    const waiting = this.messages.length * COST.message + this.unread.length + this.writableLength;
    return COST.line + this.undone + inPieces + waiting;
  }

  /** Milliseconds since data last passed through. */
  get idle() {
    return clock.steady() - this.movedAt;
  }

  get isWaiting() {
    if (this.destroyed || this.writableLength > BEHIND) return false;
    return this.messages.length > 0 || this.canRead;
  }

  private get canRead() {
    // Data after a complete request has to wait until that request is answered.
    if (this.request?.complete) return false;
    return this.isWanted && (this.unread.length > 0 || this.isOver);
  }

  serve() {
    const [message] = this.messages;
    if (!message) return this.bite();
    if (message.next().done) this.messages.shift();
    if (this.messages.length === 0) this.undone = 0;
  }

  /** Handles a message in this client's turns, one step at a time. */
  answer(steps: Iterator<unknown>) {
    this.messages.push(steps);
    this.queueUp();
  }

  /** Notes the request under way. The next one isn't read until this one has its response. */
  noteRequest(request: IncomingMessage, response: ServerResponse) {
    this.request = request;
    this.body = Number(request.headers["content-length"] ?? 0);
    response.once("close", () => {
      this.request = undefined;
      this.undone = 0;
      this.queueUp();
    });
  }

  /** Switches from requests to messages. */
  openSocket() {
    this.isOnSocket = true;
    this.undone = 0;
  }

  private queueUp() {
    if (this.isWaiting) turns.add(this);
  }

  /**
   * Never holds the end of one request and the start of the next: each ends with a line break, or after the
   * length that it stated.
   */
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

  // Members that streams and the web server expect of a connection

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

  /** Writes all parts in one go. Otherwise each would be a packet of its own. */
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

/** Assigns a connection to a player. If they have too many, the longest silent ones are closed. */
export function welcomeGuest(guest: Guest, player: number) {
  if (guest.who === player) return;
  guest.who = player;
  const own = [...guests]
    .filter(({ who }) => who === player)
    .sort((one, other) => other.heardAt - one.heardAt);
  for (const old of own.slice(MOST_LINES)) old.destroy();
}

/**
 * While too much memory is in use, closes connections of the client that holds the most: first those that
 * hold much and have been idle for long.
 */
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

/** Wraps every connection to the server in a `Guest`. */
export function keepDoor(server: Server) {
  const [serve] = server.listeners("connection");
  server.removeAllListeners("connection");
  server.on("connection", (line: Socket) => {
    turns.noteArrival();
    serve.call(server, new Guest(line));
  });
}

every(LOOK, "Closing connections to free memory", () => makeRoom());
