import { once } from "node:events";
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { type WebSocket, WebSocketServer } from "ws";
import { MAX_MESSAGE_BYTES } from "#scripts/protocol/message_proto_info";
import { getAddressKey, getClientAddress, isOwnOrigin, warnOfHostName, warnOfProxy } from "./client_address";
import { assignPlayer, type ClientConnection, useFairConnections } from "./client_connection";
import { logFailure, runEvery, runSafely } from "./run_safely";

export type RequestHandler = (
  request: IncomingMessage,
  response: ServerResponse,
  address: URL,
) => void | Promise<void>;
export type SocketHandler = (socket: WebSocket, request: IncomingMessage, address: URL) => void;

/** Milliseconds until a refused client is disconnected, so that it can read the reason. */
const DISCONNECT_DELAY_MS = 1000;

/** Milliseconds between two pings. Proxies close a connection that is silent for a minute. */
const PING_INTERVAL_MS = 15_000;

/**
 * Milliseconds that a client has to answer a ping, which proves that it has received everything. On a slow
 * connection this takes some seconds, and a player who wrongly counts as disconnected can't buy anything else
 * for most of a minute.
 */
const REPLY_TIMEOUT_MS = 5000;

/** Maximum number of pings in a row without any data from the client. */
const MAX_SILENT_PINGS = 2;
/**
 * Like `MAX_SILENT_PINGS`, while the client still receives data. Its reply has to wait until the data has
 * arrived, possibly for minutes.
 */
const MAX_SILENT_PINGS_WHILE_SENDING = 20;

/** Maximum number of fragments per message, because each costs time and memory, however short it is. */
const MAX_FRAGMENTS = 256;

/** A socket's connection, with the state of its pings. */
interface SocketState {
  connection: ClientConnection;
  /** Number of bytes received when the last ping was sent. */
  bytesAtLastPing: number;
  /**
   * Number of pings since the client last sent data. Data only counts once the client has identified itself.
   */
  unansweredPings: number;
}

const socketStates = new WeakMap<WebSocket, SocketState>();

export const getConnection = (socket: WebSocket) => socketStates.get(socket)?.connection;

/** Assigns the socket to a player. Sockets without a player are closed after a short time. */
export function markAuthenticated(socket: WebSocket, player: number) {
  const connection = getConnection(socket);
  if (connection) assignPlayer(connection, player);
}

/** Whether the client has received everything. A connection can be dead for a long time without an error. */
export function respondsToPing(socket: WebSocket, timeoutMs = REPLY_TIMEOUT_MS): Promise<boolean> {
  const reply = once(socket, "pong", { signal: AbortSignal.timeout(timeoutMs) });
  socket.ping();
  return reply.then(
    () => true,
    () => false,
  );
}

function pingClient(socket: WebSocket) {
  const state = socketStates.get(socket);
  if (!state) return;
  const { bytesRead, isUnauthenticated } = state.connection;
  // Only count data as a sign of life once the client has identified itself.
  if (bytesRead !== state.bytesAtLastPing && !isUnauthenticated) state.unansweredPings = 0;
  state.bytesAtLastPing = bytesRead;
  const maxPings =
    socket.bufferedAmount > 0 && !isUnauthenticated ? MAX_SILENT_PINGS_WHILE_SENDING : MAX_SILENT_PINGS;
  if (state.unansweredPings >= maxPings) return socket.terminate();
  state.unansweredPings++;
  socket.ping();
}

/** The web server. All services share its port, and add their own routes and sockets. */
export class WebServer {
  private readonly routes = new Map<string, RequestHandler>();
  private readonly socketHandlers = new Map<string, SocketHandler>();
  private readonly sockets = new WebSocketServer({
    noServer: true,
    maxPayload: MAX_MESSAGE_BYTES,
    maxFragments: MAX_FRAGMENTS,
  });
  readonly server: Server = createServer((request, response) => this.handleRequest(request, response));

  constructor() {
    useFairConnections(this.server);
    runEvery(PING_INTERVAL_MS, "Pinging the clients", () => {
      for (const socket of this.sockets.clients) pingClient(socket);
    });
    // Refuse requests with an unknown `Expect` header. Otherwise Node.js would answer any number of them
    // immediately, outside of the clients' turns.
    this.server.on("checkExpectation", ({ socket }) => socket.destroy());
    this.server.on("upgrade", (request, socket, head) => {
      socket.on("error", () => socket.destroy());
      const address = parseUrl(request);
      const [folder = address.pathname] = /^\/[^/]+\//.exec(address.pathname) ?? [];
      const handler = this.socketHandlers.get(folder);
      if (handler && !isOwnOrigin(request)) {
        warnOfHostName(request);
        socket.end("HTTP/1.1 403 Forbidden\r\n\r\n");
      } else if (handler)
        this.sockets.handleUpgrade(request, socket, head, (openedSocket) => {
          // Close the connection after an error, even if the client hasn't identified itself. But let it
          // receive the reason first.
          openedSocket.on("error", () => setTimeout(() => openedSocket.terminate(), DISCONNECT_DELAY_MS));
          const connection = identifyClient(request);
          connection.switchToSocket();
          socketStates.set(openedSocket, { connection, bytesAtLastPing: 0, unansweredPings: 0 });
          runSafely(`Opening a WebSocket at ${folder}`, () => handler(openedSocket, request, address));
        });
      // Only close sockets with an unknown path if no one else handles them: in development, Vite also uses
      // this port, to reload the page.
      else if (this.server.listenerCount("upgrade") === 1) socket.destroy();
    });
  }

  /** Handles requests to a path, or to everything below it if it ends with "/". The longest match wins. */
  route(path: string, route: RequestHandler) {
    this.routes.set(path, route);
  }

  /** Handles WebSockets on a path, or on everything below it if it ends with "/" and isn't the root. */
  socket(path: string, handler: SocketHandler) {
    this.socketHandlers.set(path, handler);
  }

  /** Listens on the given port, or on the next free one if `canUseNextPort`. */
  listen(port: number, host: string, canUseNextPort = true): Promise<number> {
    return new Promise((resolve, reject) => {
      const retry = (error: NodeJS.ErrnoException) => {
        if (error.code !== "EADDRINUSE" || port === 0 || !canUseNextPort) return reject(error);
        this.server.listen(++port, host);
      };
      this.server.on("error", retry);
      this.server.listen(port, host, () => {
        this.server.off("error", retry);
        resolve((this.server.address() as AddressInfo).port);
      });
    });
  }

  private async handleRequest(request: IncomingMessage, response: ServerResponse) {
    const connection = identifyClient(request);
    connection.trackRequest(request, response);
    warnOfProxy(request);
    try {
      const address = parseUrl(request);
      const route = this.findRoute(address.pathname);
      if (route) await route(request, response, address);
      else response.writeHead(404).end();
    } catch (error) {
      logFailure(`${request.method} ${request.url?.split("?")[0]}`, error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    }
  }

  private findRoute(path: string): RequestHandler | undefined {
    const matches = (start: string) => path === start || (start.endsWith("/") && path.startsWith(start));
    const starts = [...this.routes.keys()].filter(matches).sort((a, b) => b.length - a.length);
    return this.routes.get(starts[0]);
  }
}

function parseUrl(request: IncomingMessage) {
  const path = request.url?.startsWith("/") ? request.url : "/";
  return new URL(`http://localhost${path}`);
}

/** Returns the client of a request. Behind a proxy, only the request has its address. */
function identifyClient(request: IncomingMessage) {
  const connection = request.socket as unknown as ClientConnection;
  connection.clientKey = getAddressKey(getClientAddress(request) ?? "");
  return connection;
}
