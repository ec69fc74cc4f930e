import type { IncomingMessage, Server, ServerResponse } from "node:http";
import type { Socket } from "node:net";
import { Duplex } from "node:stream";
import { clock } from "#engine/clock";
import { getAddressKey } from "./client_address";
import { fairScheduler, LongestTurn, type ScheduledClient } from "./fair_scheduler";
import { MAX_UNREAD_BYTES } from "./outbox";
import { runEvery } from "./run_safely";

/**
 * Maximum number of bytes that are read at a time, because the system may deliver thousands of small messages
 * in one go.
 */
const CHUNK_BYTES = 1 << 10;
/** Maximum number of unread output bytes. A client with more isn't served until it has caught up. */
const MAX_UNREAD_BYTES_TO_SERVE = MAX_UNREAD_BYTES / 2;

/** Maximum number of bytes that all connections may hold together. */
const MAX_TOTAL_BYTES = 1 << 28;
/** Milliseconds between two checks of the total memory use. */
const POLL_MS = 100;
/** Overhead in bytes of a connection, of a buffered chunk, and of a message that waits for its response. */
const OVERHEAD_BYTES = { connection: 1 << 15, chunk: 300, message: 500 };
/**
 * Extra bytes held for a message in many small fragments: its length multiplied by `factor`, but at most
 * `maxBytes`, because the number of fragments is limited.
 */
const FRAGMENT_OVERHEAD = { factor: 30, maxBytes: 1 << 16 };

/** Maximum number of bytes that a client may send on a socket before it identifies itself. */
const MAX_UNIDENTIFIED_BYTES = 1 << 14;
/**
 * Maximum number of connections per player: one each for the game, the chat and the war, and lost ones that
 * haven't timed out yet.
 */
const MAX_CONNECTIONS = 8;

const connections = new Set<ClientConnection>();

/**
 * A client's connection from the moment it is accepted, as the web server and its sockets see it. Incoming
 * data, such as requests and frames, is only read in the client's turns: one chunk at a time, after all
 * earlier data has been handled.
 */
export class ClientConnection extends Duplex implements ScheduledClient {
  /** The client's address, or the player ID once the client has identified itself. */
  clientKey: string | number;
  readonly longestTurn = new LongestTurn();
  /** When data last arrived. Outgoing data says little: a dead connection accepts it for a while. */
  lastReceivedAt = clock.steady();
  /** When data was last received or sent. */
  private lastActiveAt = this.lastReceivedAt;
  /** Received bytes that weren't read yet. */
  private unreadBytes: Buffer = Buffer.alloc(0);
  /** Whether the client has closed its side of the connection. */
  private hasEnded = false;
  /** Whether the reader of this stream is waiting for more data. */
  private isReadRequested = false;
  /** Bytes that were read but not handled yet, with their overhead. */
  private pendingBytes = 0;
  private readonly messages: Iterator<unknown>[] = [];
  /** The HTTP request in progress. */
  private request?: IncomingMessage;
  /** Remaining bytes of the request's body, if its length was stated. */
  private unreadBodyBytes = 0;
  private isOnSocket = false;

  constructor(private readonly socket: Socket) {
    super();
    this.clientKey = getAddressKey(socket.remoteAddress ?? "");
    connections.add(this);
    socket.on("data", (bytes) => {
      this.lastReceivedAt = this.lastActiveAt = clock.steady();
      socket.pause();
      this.unreadBytes = bytes;
      this.schedule();
    });
    socket.on("end", () => {
      this.hasEnded = true;
      this.schedule();
    });
    socket.on("timeout", () => this.emit("timeout"));
    socket.on("error", (error) => this.destroy(error));
    socket.on("close", () => this.destroy());
  }

  /** Whether the client has opened a socket, but hasn't identified itself. */
  get isUnauthenticated() {
    return this.isOnSocket && typeof this.clientKey === "string";
  }

  /** Upper estimate of the memory use, in bytes. */
  get memoryBytes() {
    const fragmentBytes = Math.min(FRAGMENT_OVERHEAD.factor * this.pendingBytes, FRAGMENT_OVERHEAD.maxBytes);
    const bufferedBytes =
      this.messages.length * OVERHEAD_BYTES.message + this.unreadBytes.length + this.writableLength;
    return OVERHEAD_BYTES.connection + this.pendingBytes + fragmentBytes + bufferedBytes;
  }

  /** Milliseconds since data was last received or sent. */
  get idleMs() {
    return clock.steady() - this.lastActiveAt;
  }

  get isWaiting() {
    if (this.destroyed || this.writableLength > MAX_UNREAD_BYTES_TO_SERVE) return false;
    return this.messages.length > 0 || this.canRead;
  }

  private get canRead() {
    // Data after a complete request has to wait until that request is answered.
    if (this.request?.complete) return false;
    return this.isReadRequested && (this.unreadBytes.length > 0 || this.hasEnded);
  }

  runStep() {
    const [message] = this.messages;
    if (!message) return this.readChunk();
    if (message.next().done) this.messages.shift();
    if (this.messages.length === 0) this.pendingBytes = 0;
  }

  /** Handles a message in this client's turns, one step at a time. */
  addMessage(steps: Iterator<unknown>) {
    this.messages.push(steps);
    this.schedule();
  }

  /** Tracks the current request. The next one isn't read until this one has its response. */
  trackRequest(request: IncomingMessage, response: ServerResponse) {
    this.request = request;
    this.unreadBodyBytes = Number(request.headers["content-length"] ?? 0);
    response.once("close", () => {
      this.request = undefined;
      this.pendingBytes = 0;
      this.schedule();
    });
  }

  /** Switches the connection from HTTP requests to WebSocket messages. */
  switchToSocket() {
    this.isOnSocket = true;
    this.pendingBytes = 0;
  }

  private schedule() {
    if (this.isWaiting) fairScheduler.add(this);
  }

  /**
   * Length of the next chunk. A chunk never contains parts of two requests, because each request ends with a
   * line break, or after the length that it stated.
   */
  private get nextChunkLength() {
    if (this.isOnSocket) return CHUNK_BYTES;
    if (this.unreadBodyBytes > 0) return Math.min(this.unreadBodyBytes, CHUNK_BYTES);
    return this.unreadBytes.subarray(0, CHUNK_BYTES).indexOf("\n") + 1 || CHUNK_BYTES;
  }

  private readChunk() {
    const bytes = this.unreadBytes.subarray(0, this.nextChunkLength);
    this.unreadBytes = this.unreadBytes.subarray(bytes.length);
    if (this.unreadBodyBytes > 0) this.unreadBodyBytes -= bytes.length;
    this.pendingBytes += bytes.length + OVERHEAD_BYTES.chunk;
    if (this.isUnauthenticated && this.pendingBytes > MAX_UNIDENTIFIED_BYTES) return void this.destroy();
    this.isReadRequested = this.push(bytes.length > 0 ? bytes : null);
    if (this.unreadBytes.length === 0 && !this.hasEnded) this.socket.resume();
  }

  // Members that streams and the web server expect of a connection

  get remoteAddress() {
    return this.socket.remoteAddress;
  }

  get localAddress() {
    return this.socket.localAddress;
  }

  get bytesRead() {
    return this.socket.bytesRead;
  }

  setTimeout(milliseconds: number) {
    this.socket.setTimeout(milliseconds);
    return this;
  }

  setNoDelay() {
    this.socket.setNoDelay();
  }

  destroySoon() {
    this.end(() => this.destroy());
  }

  override _read() {
    this.isReadRequested = true;
    this.schedule();
  }

  override _write(chunk: Buffer, _encoding: BufferEncoding, done: (error?: Error | null) => void) {
    this._writev([{ chunk }], done);
  }

  /** Writes all parts in one go. Otherwise each would be a packet of its own. */
  override _writev(parts: { chunk: Buffer }[], done: (error?: Error | null) => void) {
    const bytes = parts.length === 1 ? parts[0].chunk : Buffer.concat(parts.map(({ chunk }) => chunk));
    this.socket.write(bytes, (error) => {
      this.lastActiveAt = clock.steady();
      done(error);
      this.schedule();
    });
  }

  override _final(done: () => void) {
    this.socket.end(done);
  }

  override _destroy(error: Error | null, done: (error: Error | null) => void) {
    connections.delete(this);
    fairScheduler.remove(this);
    this.messages.length = 0;
    this.socket.destroy();
    done(error);
  }
}

/**
 * Assigns a connection to a player. If they have too many, those that have been silent for longest are
 * closed.
 */
export function assignPlayer(connection: ClientConnection, player: number) {
  if (connection.clientKey === player) return;
  connection.clientKey = player;
  const playersConnections = [...connections]
    .filter(({ clientKey }) => clientKey === player)
    .sort((one, other) => other.lastReceivedAt - one.lastReceivedAt);
  for (const silentConnection of playersConnections.slice(MAX_CONNECTIONS)) silentConnection.destroy();
}

/**
 * While too much memory is in use, closes connections of the client that holds the most. The first to close
 * are those that hold much and have been idle for long.
 */
export function freeMemory(maxBytes = MAX_TOTAL_BYTES) {
  let totalBytes = 0;
  for (const { memoryBytes } of connections) totalBytes += memoryBytes;
  if (totalBytes <= maxBytes) return;
  const usageByClient = new Map<
    ClientConnection["clientKey"],
    { bytes: number; weights: ConnectionWeight[] }
  >();
  for (const connection of connections) {
    const { clientKey, memoryBytes: bytes, idleMs } = connection;
    const usage = usageByClient.get(clientKey) ?? { bytes: 0, weights: [] };
    usageByClient.set(clientKey, usage);
    usage.bytes += bytes;
    usage.weights.push({ connection, bytes, weight: bytes * idleMs });
  }
  for (const { weights } of usageByClient.values()) weights.sort((one, other) => one.weight - other.weight);
  while (totalBytes > maxBytes) {
    const largestUsage = [...usageByClient.values()].reduce((one, other) =>
      other.bytes > one.bytes ? other : one,
    );
    const { connection, bytes } = largestUsage.weights.pop() as ConnectionWeight;
    totalBytes -= bytes;
    largestUsage.bytes -= bytes;
    connection.destroy();
  }
}

interface ConnectionWeight {
  connection: ClientConnection;
  bytes: number;
  weight: number;
}

/** Wraps every connection to the server in a `ClientConnection`. */
export function useFairConnections(server: Server) {
  const [serve] = server.listeners("connection");
  server.removeAllListeners("connection");
  server.on("connection", (socket: Socket) => {
    fairScheduler.noteArrival();
    serve.call(server, new ClientConnection(socket));
  });
}

runEvery(POLL_MS, "Closing connections to free memory", () => freeMemory());
