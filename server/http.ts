import { once } from "node:events";
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { type WebSocket, WebSocketServer } from "ws";
import { LONGEST_MESSAGE } from "#scripts/protocol/message_proto_info";
import { hintAtName, hintAtProxy, homeOf, isOwnPage, machineOf } from "./callers";
import { type Guest, keepDoor, welcomeGuest } from "./door";
import { every, guarded, tellFailure } from "./guarded";

export type Route = (
  request: IncomingMessage,
  response: ServerResponse,
  address: URL,
) => void | Promise<void>;
export type Talk = (socket: WebSocket, request: IncomingMessage, address: URL) => void;

/** Milliseconds in which a client can read why it is disconnected. */
const LAST_WORDS = 1000;

/** Milliseconds between two pings. Proxies close a connection that is silent for a minute. */
const SIGN_OF_LIFE = 15_000;

/**
 * Milliseconds in which a client has to prove that it has received everything. On a slow connection this
 * takes some seconds, and a player who wrongly counts as disconnected can't buy anything else for most of a
 * minute.
 */
const REPLY = 5000;

/** Maximum number of pings in a row without any data from the client. */
const MOST_SILENCES = 2;
/** The same while the client still receives data, which its reply has to wait for, possibly for minutes. */
const MOST_WHILE_READING = 20;

/** Maximum number of fragments per message, because each costs something, however short it is. */
const MOST_PIECES = 256;

/** A socket's connection, with the state of its pings. */
interface Line {
  guest: Guest;
  /** Number of bytes received when the last ping was sent. */
  heard: number;
  /** Number of pings since the client last sent anything. */
  asked: number;
}

const lines = new WeakMap<WebSocket, Line>();

export const guestOf = (socket: WebSocket) => lines.get(socket)?.guest;

/** Assigns the socket to a player. Sockets without a player are closed after a short time. */
export function welcome(socket: WebSocket, player: number) {
  const guest = guestOf(socket);
  if (guest) welcomeGuest(guest, player);
}

/** Whether the client has received everything. A connection can be dead long before anybody notices. */
export function hasHeard(socket: WebSocket): Promise<boolean> {
  const reply = once(socket, "pong", { signal: AbortSignal.timeout(REPLY) });
  socket.ping();
  return reply.then(
    () => true,
    () => false,
  );
}

function askForLife(socket: WebSocket) {
  const line = lines.get(socket);
  if (!line) return;
  const { bytesRead, isStranger } = line.guest;
  // Clients that haven't identified themselves get no more time, whatever they send.
  if (bytesRead !== line.heard && !isStranger) line.asked = 0;
  line.heard = bytesRead;
  const most = socket.bufferedAmount > 0 && !isStranger ? MOST_WHILE_READING : MOST_SILENCES;
  if (line.asked >= most) return socket.terminate();
  line.asked++;
  socket.ping();
}

/** The one port that serves everything. Each service adds its routes and sockets. */
export class Port {
  private readonly routes = new Map<string, Route>();
  private readonly talks = new Map<string, Talk>();
  private readonly sockets = new WebSocketServer({
    noServer: true,
    maxPayload: LONGEST_MESSAGE,
    maxFragments: MOST_PIECES,
  });
  readonly server: Server = createServer((request, response) => this.answer(request, response));

  constructor() {
    keepDoor(this.server);
    every(SIGN_OF_LIFE, "Pinging the clients", () => {
      for (const socket of this.sockets.clients) askForLife(socket);
    });
    // Otherwise the web server would answer any number of these immediately, outside of the clients' turns.
    this.server.on("checkExpectation", ({ socket }) => socket.destroy());
    this.server.on("upgrade", (request, socket, head) => {
      socket.on("error", () => socket.destroy());
      const address = addressOf(request);
      const [folder = address.pathname] = /^\/[^/]+\//.exec(address.pathname) ?? [];
      const talk = this.talks.get(folder);
      if (talk && !isOwnPage(request)) {
        hintAtName(request);
        socket.end("HTTP/1.1 403 Forbidden\r\n\r\n");
      } else if (talk)
        this.sockets.handleUpgrade(request, socket, head, (opened) => {
          // An error ends the connection, even an unidentified one. The client first gets the reason.
          opened.on("error", () => setTimeout(() => opened.terminate(), LAST_WORDS));
          const guest = guestAt(request);
          guest.openSocket();
          lines.set(opened, { guest, heard: 0, asked: 0 });
          guarded(`Opening a WebSocket at ${folder}`, () => talk(opened, request, address));
        });
      // In development, Vite also listens for sockets on this port, to reload the page.
      else if (this.server.listenerCount("upgrade") === 1) socket.destroy();
    });
  }

  /** Handles requests to a path, or to everything below it if it ends with "/". The longest match wins. */
  route(path: string, route: Route) {
    this.routes.set(path, route);
  }

  /** Handles WebSockets on a path, or on everything below it if it ends with "/" and isn't the root. */
  socket(path: string, talk: Talk) {
    this.talks.set(path, talk);
  }

  /** Listens on the given port, or on the next free one if `anyWillDo`. */
  open(port: number, host: string, anyWillDo = true): Promise<number> {
    return new Promise((resolve, reject) => {
      const retry = (error: NodeJS.ErrnoException) => {
        if (error.code !== "EADDRINUSE" || port === 0 || !anyWillDo) return reject(error);
        this.server.listen(++port, host);
      };
      this.server.on("error", retry);
      this.server.listen(port, host, () => {
        this.server.off("error", retry);
        resolve((this.server.address() as AddressInfo).port);
      });
    });
  }

  private async answer(request: IncomingMessage, response: ServerResponse) {
    const guest = guestAt(request);
    guest.noteRequest(request, response);
    hintAtProxy(request);
    try {
      const address = addressOf(request);
      const route = this.find(address.pathname);
      if (route) await route(request, response, address);
      else response.writeHead(404).end();
    } catch (error) {
      tellFailure(`${request.method} ${request.url?.split("?")[0]}`, error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    }
  }

  private find(path: string): Route | undefined {
    const claims = (start: string) => path === start || (start.endsWith("/") && path.startsWith(start));
    const starts = [...this.routes.keys()].filter(claims).sort((a, b) => b.length - a.length);
    return this.routes.get(starts[0]);
  }
}

function addressOf(request: IncomingMessage) {
  const path = request.url?.startsWith("/") ? request.url : "/";
  return new URL(`http://localhost${path}`);
}

/** Returns the client of a request. Behind a proxy, only the request has its address. */
function guestAt(request: IncomingMessage) {
  const guest = request.socket as unknown as Guest;
  guest.who = homeOf(machineOf(request) ?? "");
  return guest;
}
