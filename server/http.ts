import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { type WebSocket, WebSocketServer } from "ws";
import { guarded } from "./guarded";

export type Route = (
  request: IncomingMessage,
  response: ServerResponse,
  address: URL,
) => void | Promise<void>;
export type Talk = (socket: WebSocket, request: IncomingMessage, address: URL) => void;

/** Bytes. The longest that clients have to say is how a fight went, blow by blow. */
export const LONGEST_MESSAGE = 1 << 20;

/** The one port that everything is reached through. Each service adds its routes and sockets. */
export class Port {
  private readonly routes = new Map<string, Route>();
  private readonly talks = new Map<string, Talk>();
  /** By machine: the hosts under which it has asked for anything here. */
  private readonly names = new Map<string, Set<string>>();
  private readonly sockets = new WebSocketServer({ noServer: true, maxPayload: LONGEST_MESSAGE });
  readonly server: Server = createServer((request, response) => this.answer(request, response));

  constructor() {
    this.server.on("upgrade", (request, socket, head) => {
      socket.on("error", () => socket.destroy());
      const address = addressOf(request);
      const talk = this.talks.get(address.pathname);
      if (talk && !this.isOwnPage(request)) socket.end("HTTP/1.1 403 Forbidden\r\n\r\n");
      else if (talk)
        this.sockets.handleUpgrade(request, socket, head, (opened) => {
          // What ends a connection badly ends it all the same, also that of a stranger whom nobody hears.
          opened.on("error", () => opened.terminate());
          guarded(`A talk at ${address.pathname}`, () => talk(opened, request, address));
        });
      // While somebody works on the client, its page has a socket of its own on this port.
      else if (this.server.listenerCount("upgrade") === 1) socket.destroy();
    });
  }

  /** Answers requests to a path, or to all below it when it ends with "/"; the longest path wins. */
  route(path: string, route: Route) {
    this.routes.set(path, route);
  }

  /** Takes WebSockets that open a path. */
  socket(path: string, talk: Talk) {
    this.talks.set(path, talk);
  }

  /** Listens on the wanted port, or on the next free one. */
  open(port: number, host: string): Promise<number> {
    return new Promise((resolve, reject) => {
      const retry = (error: NodeJS.ErrnoException) => {
        if (error.code !== "EADDRINUSE" || port === 0) return reject(error);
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
    try {
      const address = addressOf(request);
      this.namesFor(request).add(hostOf(request));
      const route = this.find(address.pathname);
      if (route) await route(request, response, address);
      else response.writeHead(404).end();
    } catch (error) {
      console.error(`${request.method} ${request.url?.split("?")[0]} failed:`, error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    }
  }

  /**
   * Browsers let any page open a socket to any address, and tell from where the page came. Ours came from here; but the
   * game opens its sockets by number, and its page may have been asked for by name, from the same machine.
   */
  private isOwnPage(request: IncomingMessage) {
    const { origin } = request.headers;
    if (origin === undefined) return true;
    const page = URL.canParse(origin) ? new URL(origin).hostname : "";
    if (page === "") return false;
    const host = hostOf(request);
    // After a restart nobody has asked for a page yet, and those that were open come back.
    if (THIS_MACHINE.test(page) && THIS_MACHINE.test(host)) return true;
    return page === host || this.namesFor(request).has(page);
  }

  private namesFor({ socket: { remoteAddress = "" } }: IncomingMessage) {
    const known = this.names.get(remoteAddress) ?? new Set();
    this.names.set(remoteAddress, known);
    return known;
  }

  private find(path: string): Route | undefined {
    const claims = (start: string) => path === start || (start.endsWith("/") && path.startsWith(start));
    const starts = [...this.routes.keys()].filter(claims).sort((a, b) => b.length - a.length);
    return this.routes.get(starts[0]);
  }
}

const THIS_MACHINE = /^(localhost|127(\.\d+){3}|\[::1\])$/;

/** Without the port: whoever may serve pages on this host is no stranger. */
const hostOf = ({ headers: { host = "" } }: IncomingMessage) => host.toLowerCase().replace(/:\d+$/, "");

function addressOf(request: IncomingMessage) {
  const path = request.url?.startsWith("/") ? request.url : "/";
  return new URL(`http://localhost${path}`);
}
