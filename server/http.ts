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

/** Milliseconds. */
const LAST_WORDS = 1000;

/** Milliseconds. Web servers in between end a line on which nobody says anything for a minute. */
const SIGN_OF_LIFE = 15_000;

/**
 * Milliseconds that a client has to show that he has heard something. On a slow line he takes some seconds, and whoever
 * counts as deaf by mistake can't buy anything else for most of a minute.
 */
const REPLY = 5000;

/** So often in a row a client may be asked for one and say nothing at all. */
const MOST_SILENCES = 2;
/** While he has something to read, his answer has to wait behind it: on a slow line, for minutes. */
const MOST_WHILE_READING = 20;

/** Pieces that one message may come in: each costs something, however short it is. */
const MOST_PIECES = 256;

/** The connection below a socket, and what is known of it. */
interface Line {
  guest: Guest;
  /** Bytes that had come when he was last asked for a sign of life. */
  heard: number;
  /** How often he was asked since then. */
  asked: number;
}

const lines = new WeakMap<WebSocket, Line>();

export const guestOf = (socket: WebSocket) => lines.get(socket)?.guest;

/** The player has shown who he is. Whoever does not is not listened to for long. */
export function welcome(socket: WebSocket, player: number) {
  const guest = guestOf(socket);
  if (guest) welcomeGuest(guest, player);
}

/** Whether the client has heard all that he was told: a line can be dead for long before anybody knows. */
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
  // Strangers have no more time, whatever they say.
  if (bytesRead !== line.heard && !isStranger) line.asked = 0;
  line.heard = bytesRead;
  const most = socket.bufferedAmount > 0 && !isStranger ? MOST_WHILE_READING : MOST_SILENCES;
  if (line.asked >= most) return socket.terminate();
  line.asked++;
  socket.ping();
}

/** The one port that everything is reached through. Each service adds its routes and sockets. */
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
    every(SIGN_OF_LIFE, "A sign of life", () => {
      for (const socket of this.sockets.clients) askForLife(socket);
    });
    // Else the web server would answer as many as come, without asking whose turn it is.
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
          // What ends a connection badly ends it all the same, also that of a stranger whom nobody hears. The client
          // is told why first.
          opened.on("error", () => setTimeout(() => opened.terminate(), LAST_WORDS));
          const guest = guestAt(request);
          guest.openSocket();
          lines.set(opened, { guest, heard: 0, asked: 0 });
          guarded(`A talk at ${folder}`, () => talk(opened, request, address));
        });
      // While somebody works on the client, its page has a socket of its own on this port.
      else if (this.server.listenerCount("upgrade") === 1) socket.destroy();
    });
  }

  /** Answers requests to a path, or to all below it when it ends with "/"; the longest path wins. */
  route(path: string, route: Route) {
    this.routes.set(path, route);
  }

  /** Takes WebSockets that open a path, or one below it when it ends with "/" and is not the root. */
  socket(path: string, talk: Talk) {
    this.talks.set(path, talk);
  }

  /** Listens on the wanted port, or on the next free one where any will do. */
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

/** Who asks. Where a proxy stands in between, only the request tells from where he comes. */
function guestAt(request: IncomingMessage) {
  const guest = request.socket as unknown as Guest;
  guest.who = homeOf(machineOf(request) ?? "");
  return guest;
}
