import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { request } from "node:http";
import { connect } from "node:net";
import { hostname, tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, describe, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import { writeFrame } from "#scripts/protocol/frame_codec";
import { pack } from "#scripts/protocol/message_pack";
import { getClientAddress } from "#server/client_address";
import { freeMemory } from "#server/client_connection";
import { serveFolder } from "#server/files";
import { markAuthenticated, respondsToPing, WebServer } from "#server/http";
import { Outbox } from "#server/outbox";
import { repeatWhile } from "#server/repeat_while";
import { receiveMessages, receiveRequests } from "#server/socket_messages";

const webServer = new WebServer();
let folder: string;
let portNumber: number;
/** Number of responses to the last client that sent many requests. */
let answeredCount = 0;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), "port-"));
  mkdirSync(join(folder, "site"));
  writeFileSync(join(folder, "secret.json"), "{}");
  writeFileSync(join(folder, "site/index.html"), "<p>game</p>");
  writeFileSync(join(folder, "site/code-1a.js"), "let a = 1;");
  writeFileSync(join(folder, "site/code-1a.js.gz"), "packed");
  webServer.route("/", serveFolder(join(folder, "site")));
  webServer.route("/lobby/", (_request, response) => void response.end("lobby"));
  webServer.route("/lobby/broken", () => {
    throw new Error("on purpose");
  });
  webServer.socket("/game", (socket) => socket.on("message", (data) => socket.send(data)));
  webServer.socket("/talk/", (_socket, _request, { searchParams }) => {
    throw new Error(`on purpose ${searchParams.get("why")}`);
  });
  webServer.socket("/who", (socket, request) => socket.send(getClientAddress(request) ?? ""));
  const createResponder = (socket: WebSocket) => {
    answeredCount = 0;
    return () => socket.send(Buffer.alloc(LARGE_BYTES, answeredCount++));
  };
  webServer.socket("/messages", (socket) => receiveMessages(socket, createResponder(socket)));
  webServer.socket("/requests", (socket) => receiveRequests(socket, createResponder(socket)));
  webServer.socket("/player", (socket, _request, { searchParams }) =>
    markAuthenticated(socket, Number(searchParams.get("id"))),
  );
  webServer.socket("/work", (socket) =>
    receiveMessages(socket, ([milliseconds]) => {
      const end = performance.now() + milliseconds;
      repeatWhile(() => performance.now() < end);
      socket.send("done");
    }),
  );
  portNumber = await webServer.listen(0, "127.0.0.1");
});

afterAll(() => {
  webServer.server.closeAllConnections();
  webServer.server.close();
  rmSync(folder, { recursive: true });
});

/** Requests a path exactly as it is written, unlike `fetch`, which normalizes it. */
async function get(path: string, headers: Record<string, string> = {}) {
  const clientRequest = request({ port: portNumber, host: "127.0.0.1", path, headers }).end();
  const [answer] = await once(clientRequest, "response");
  let text = "";
  for await (const part of answer) text += part;
  return { status: answer.statusCode, headers: answer.headers, text };
}

it("serves the built client, compressed if possible, and lets browsers cache hashed files", async () => {
  expect(await get("/")).toMatchObject({
    status: 200,
    text: "<p>game</p>",
    headers: { "cache-control": "no-cache" },
  });
  const code = await get("/code-1a.js", { "accept-encoding": "gzip, deflate" });
  expect(code).toMatchObject({ text: "packed", headers: { "content-encoding": "gzip" } });
  expect(code.headers["cache-control"]).toContain("immutable");
  expect(
    await get("/code-1a.js", { "if-none-match": (await get("/code-1a.js")).headers.etag }),
  ).toMatchObject({
    status: 304,
    text: "",
  });
  expect(await get("/code-1a.js", { range: "bytes=4-6" })).toMatchObject({ status: 206, text: "a =" });
  // An invalid range returns the whole file.
  expect(await get("/code-1a.js", { range: "bytes=5-2" })).toMatchObject({ status: 200, text: "let a = 1;" });
});

it("asks the player to wait while there is no built client", async () => {
  rmSync(join(folder, "site/index.html"));
  expect(await get("/")).toMatchObject({ status: 503, text: expect.stringContaining("in a minute") });
  writeFileSync(join(folder, "site/index.html"), "<p>game</p>");
});

it("serves nothing outside its folder", async () => {
  for (const path of ["/../secret.json", "/%2e%2e/secret.json", "/..%2fsecret.json", "/%zz", "/none.js"])
    expect(await get(path)).toMatchObject({
      status: 404,
      text: "Not found",
      // Don't cache the error, because the file may exist again in a moment.
      headers: { "cache-control": "no-store" },
    });
});

it("passes a path to the service with the longest matching prefix, and survives its errors", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  expect((await get("/lobby/find?uid=7")).text).toBe("lobby");
  expect((await get("/lobby/broken?token=secret")).status).toBe(500);
  expect(log.mock.calls.join()).not.toContain("secret");
  log.mockRestore();
});

it("opens sockets only on the paths of services", async () => {
  const socket = new WebSocket(`ws://127.0.0.1:${portNumber}/game`);
  await once(socket, "open");
  socket.send("hello");
  expect(String((await once(socket, "message"))[0])).toBe("hello");
  socket.close();
  const [error] = await once(new WebSocket(`ws://127.0.0.1:${portNumber}/other`), "error");
  expect(error.message).toMatch(/hang up|ECONNRESET/);
});

it("knows whether a client has received its messages", async () => {
  const receivedStates: Promise<boolean>[] = [];
  webServer.socket("/news", (socket) => void receivedStates.push(respondsToPing(socket)));
  const slowMs = 3000;
  for (const delay of [0, slowMs, undefined]) {
    const socket = new WebSocket(`ws://127.0.0.1:${portNumber}/news`, { autoPong: false });
    if (delay !== undefined) socket.on("ping", () => setTimeout(() => socket.pong(), delay));
    await once(socket, "open");
  }
  expect(await Promise.all(receivedStates)).toEqual([true, true, false]);
});

it("parses an address once, and survives a failing socket handler", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const socket = new WebSocket(`ws://127.0.0.1:${portNumber}/game`, {
    finishRequest: (request) => void request.end(),
  });
  await once(socket, "open");
  const oddRequest = request({
    port: portNumber,
    host: "127.0.0.1",
    path: "//a:99999/../../talk/secret?why=now",
    headers: {
      connection: "Upgrade",
      upgrade: "websocket",
      "sec-websocket-version": "13",
      "sec-websocket-key": "dGhlIHNhbXBsZSBub25jZQ==",
    },
  }).end();
  const [, upgraded] = await once(oddRequest, "upgrade");
  // Nothing handles this connection, and its data is no valid message.
  upgraded.write(Buffer.alloc(20, 0xff));
  await once(upgraded.resume(), "close");
  expect(log.mock.calls.join()).toContain("on purpose now");
  expect(log.mock.calls.join()).not.toContain("secret");
  socket.send("still there");
  expect(String((await once(socket, "message"))[0])).toBe("still there");
  socket.close();
  log.mockRestore();
});

it("suggests once to set NAME, and doesn't log strange origins", async () => {
  const log = vi.spyOn(console, "warn").mockReturnValue();
  // Load the server again, because it repeats a warning only after a day.
  vi.resetModules();
  const restarted = new (await import("#server/http")).WebServer();
  restarted.socket("/game", () => {});
  const port = await restarted.listen(0, "127.0.0.1");
  for (const origin of [
    "http://a;b$(c)",
    "http://203.0.113.9",
    "null",
    "http://Games.lan:8080",
    "http://b.lan",
  ]) {
    const headers = { host: "192.168.1.5" };
    await once(new WebSocket(`ws://127.0.0.1:${port}/game`, { origin, headers }), "error");
  }
  restarted.server.close();
  expect(log.mock.calls).toEqual([[expect.stringContaining("NAME"), "games.lan"]]);
  log.mockRestore();
});

it("warns if a proxy doesn't forward required headers", async () => {
  const log = vi.spyOn(console, "warn").mockReturnValue();
  await get("/", { host: "127.0.0.1:8080", origin: "http://localhost:8080" });
  await get("/", { host: "games.example:443", origin: "https://games.example" });
  expect(log).not.toHaveBeenCalled();
  // Even a `Host` header that only lacks the port causes a warning.
  await get("/", { host: "games.example", origin: "https://games.example:8443" });
  await get("/", { host: "games.example", "sec-websocket-key": "dGhlIHNhbXBsZSBub25jZQ==" });
  const hints = [expect.stringContaining("Host"), expect.stringContaining("Upgrade")];
  expect(log.mock.calls).toEqual(hints.map((hint) => [hint]));
  log.mockRestore();
});

describe("a page opens sockets", () => {
  const hostName = hostname().toLowerCase().split(".")[0];
  it.each<[page: string, host: string, isOwn: boolean]>([
    ["http://127.0.0.1", "127.0.0.1", true],
    ["http://localhost:5000", "127.0.0.1:8080", true],
    ["http://192.168.1.5:8080", "192.168.1.5:8080", true],
    ["http://[fd00::2]:8080", "[fd00::2]:8080", true],
    // The game opens its sockets by IP address.
    [`http://${hostName}:8080`, "192.168.1.5:8080", true],
    [`http://${hostName}.local:8080`, "192.168.1.5:8080", true],
    ["http://games.lan:8080", "192.168.1.5:8080", true],
    ["https://games.example", "games.example", true],
    ["http://203.0.113.9", "127.0.0.1:8080", false],
    ["http://localhost.example", "127.0.0.1", false],
    ["null", "127.0.0.1", false],
    // A stranger's domain name, which points to this machine.
    ["http://elsewhere.example", "elsewhere.example", false],
    ["https://elsewhere.example", "games.example", false],
  ])("from %s at %s: %s", async (origin, host, isOwn) => {
    vi.stubEnv("NAME", "Games.lan");
    const socket = new WebSocket(`ws://127.0.0.1:${portNumber}/game`, { origin, headers: { host } });
    const opened = new Promise((resolve) => {
      socket.on("open", () => resolve(true)).on("error", () => resolve(false));
    });
    expect(await opened).toBe(isOwn);
    socket.terminate();
    vi.unstubAllEnvs();
  });
});

it("trusts the address of a client that a proxy names only if the proxy runs on this machine", async () => {
  const headers = { "x-forwarded-for": "203.0.113.9, 192.168.1.7" };
  const socket = new WebSocket(`ws://127.0.0.1:${portNumber}/who`, { headers });
  expect(String((await once(socket, "message"))[0])).toBe("192.168.1.7");
  socket.close();
  const getAddress = (remoteAddress: string, localAddress: string) =>
    getClientAddress({ headers, socket: { remoteAddress, localAddress } } as never);
  expect(getAddress("192.168.1.5", "192.168.1.5")).toBe("192.168.1.7");
  expect(getAddress("192.168.1.9", "192.168.1.5")).toBe("192.168.1.9");
});

describe("requests that arrive together get their responses in order", () => {
  const busySockets = new Set<object>();
  beforeAll(() =>
    webServer.route("/echo/", async (request, response) => {
      if (busySockets.has(request.socket)) return void response.end("<too early>");
      busySockets.add(request.socket);
      let length = 0;
      for await (const part of request) length += part.length;
      await new Promise(setImmediate);
      busySockets.delete(request.socket);
      response.end(`<${request.url} ${length}>`);
    }),
  );

  /** Sends the pieces, and returns all responses up to the one that matches `last`. */
  async function sendPieces(pieces: string[], last: RegExp) {
    const connection = connect(portNumber, "127.0.0.1").setNoDelay();
    let received = "";
    const isAnswered = new Promise<void>((resolve) => {
      connection.on("data", (bytes) => {
        received += bytes;
        if (last.test(received)) resolve();
      });
    });
    for (const piece of pieces) {
      connection.write(piece, "latin1");
      await new Promise((resolve) => setTimeout(resolve, 2));
    }
    await isAnswered;
    connection.destroy();
    return received.match(/<[^>]*>|lobby|101 Switching|hello/g);
  }

  it("wherever their bytes are split, with all kinds of bodies, and before a socket is opened", async () => {
    const inner = "\r\n\r\nGET / HTTP/1.1\r\n\r\n";
    const chunk = `${inner.length.toString(16)}\r\n${inner}\r\n`;
    const requests = [
      "GET /echo/1 HTTP/1.1\r\nHost: a\r\n\r\n",
      `POST /echo/2 HTTP/1.1\r\nHost: a\r\nContent-Length: ${inner.length}\r\n\r\n${inner}`,
      `POST /echo/3 HTTP/1.1\r\nHost: a\r\nTransfer-Encoding: chunked\r\n\r\n${chunk}${chunk}0\r\n\r\n`,
      // The handler doesn't read this body.
      `POST /lobby/ HTTP/1.1\r\nHost: a\r\nContent-Length: ${inner.length}\r\n\r\n${inner}`,
      "GET /echo/4 HTTP/1.1\r\nHost: a\r\n\r\n",
      "GET /game HTTP/1.1\r\nHost: a\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n",
      "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n",
      "\x81\x85\0\0\0\0hello",
    ].join("");
    const cuts = Array.from(requests, (_, at) => [requests.slice(0, at), requests.slice(at)]);
    const crumbs = requests.match(/.{1,7}/gs) ?? [];
    const responseLists = await Promise.all([...cuts, crumbs].map((pieces) => sendPieces(pieces, /hello/)));
    const { length } = inner;
    const bodies = ["</echo/1 0>", `</echo/2 ${length}>`, `</echo/3 ${2 * length}>`, "lobby", "</echo/4 0>"];
    for (const responses of responseLists) expect(responses).toEqual([...bodies, "101 Switching", "hello"]);
  });

  it("even if there are hundreds", async () => {
    const requests = Array.from({ length: 500 }, (_, at) => `GET /echo/${at} HTTP/1.1\r\nHost: a\r\n\r\n`);
    expect(await sendPieces([requests.join("")], /echo.499 /)).toEqual(
      requests.map((_, at) => `</echo/${at} 0>`),
    );
  });
});

/** Size of a large response, in bytes. */
const LARGE_BYTES = 500_000;
/** Number of large responses that exceeds the buffers of any connection. */
const MESSAGE_COUNT = 100;

it.each([
  ["messages", Array<Buffer>(MESSAGE_COUNT).fill(Buffer.alloc(1))],
  ["requests", [Buffer.concat(Array(MESSAGE_COUNT).fill(writeFrame(5, 0, pack([]))))]],
])("handles no more %s than a client reads, and all of them when it reads on", async (path, sentMessages) => {
  const socket = new WebSocket(`ws://127.0.0.1:${portNumber}/${path}`);
  await once(socket, "open");
  socket.pause();
  for (const message of sentMessages) socket.send(message);
  await vi.waitFor(() => expect(answeredCount).toBeGreaterThan(0));
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(answeredCount).toBeLessThan(MESSAGE_COUNT / 2);
  const receivedNumbers: number[] = [];
  socket.on("message", (data: Buffer) => receivedNumbers.push(data[0]));
  socket.resume();
  await vi.waitFor(
    () => expect(receivedNumbers).toEqual(Array.from({ length: MESSAGE_COUNT }, (_, index) => index)),
    10_000,
  );
  socket.close();
});

it.each([
  ["send a lot", 3, MESSAGE_COUNT],
  ["keep sending slow requests", 20, 1],
])(
  "serves others before clients that %s, on any number of sockets",
  async (_, milliseconds, parallelCount) => {
    const open = async () => {
      const socket = new WebSocket(`ws://127.0.0.1:${portNumber}/work`);
      await once(socket, "open");
      return socket;
    };
    const [other, ...crowd] = await Promise.all(Array.from({ length: 31 }, open));
    let doneCount = 0;
    const servedSockets = new Set<WebSocket>();
    for (const socket of crowd) {
      const ask = () => socket.send(Buffer.alloc(1, milliseconds));
      socket.on("message", () => {
        doneCount++;
        servedSockets.add(socket);
        ask();
      });
      for (let count = 0; count < parallelCount; count++) ask();
    }
    await vi.waitFor(() => expect(servedSockets.size).toBe(crowd.length), 5000);
    const before = doneCount;
    other.send(Buffer.alloc(1));
    await once(other, "message");
    expect(doneCount - before).toBeLessThan(crowd.length / 2);
    for (const socket of [other, ...crowd]) socket.terminate();
  },
);

describe("a client that uses too much", () => {
  const enter = async (id: number) => {
    // Don't respond to pings, because a client that does isn't silent.
    const socket = new WebSocket(`ws://127.0.0.1:${portNumber}/player?id=${id}`, { autoPong: false });
    await once(socket, "open");
    return socket;
  };
  const areOpen = (sockets: WebSocket[]) => sockets.map(({ readyState }) => readyState === WebSocket.OPEN);

  it("loses the connection that was silent longest when it opens a ninth one", async () => {
    const connections = [await enter(1)];
    const other = await enter(2);
    for (let count = 0; count < 8; count++) connections.push(await enter(1));
    await once(connections[0], "close");
    expect(areOpen([...connections, other])).toEqual([false, ...Array(9).fill(true)]);
    for (const socket of [...connections, other]) socket.terminate();
  });

  it("loses its connection when it leaves too little memory for others", async () => {
    const others = await Promise.all([3, 4, 5].map(enter));
    const greedy = await enter(6);
    greedy.send(Buffer.alloc(900_000), { fin: false });
    await vi.waitFor(() => {
      freeMemory(900_000);
      expect(areOpen([greedy])).toEqual([false]);
    });
    expect(areOpen(others)).toEqual([true, true, true]);
    for (const socket of others) socket.terminate();
  });

  it("is disconnected if its `Expect` header isn't supported", async () => {
    const connection = connect(portNumber, "127.0.0.1").resume();
    connection.write("GET /lobby/ HTTP/1.1\r\nHost: a\r\nExpect: tea\r\n\r\n");
    // Silent connections are closed automatically, but later.
    await vi.waitFor(() => expect(connection.closed).toBe(true));
  });
});

it("disconnects a client that reads nothing, but not because of one long response", () => {
  const socket = { bufferedAmount: 0, send: vi.fn(), terminate: vi.fn() };
  const outbox = new Outbox(socket);
  for (const unread of [0, 3_000_000]) {
    socket.bufferedAmount = unread;
    outbox.add(Buffer.alloc(3_000_000));
    outbox.flush();
  }
  expect(socket.send).toHaveBeenCalledTimes(1);
  expect(socket.terminate).toHaveBeenCalledTimes(1);
});

it("pings silent connections, and closes those of strangers and of clients that don't respond", async () => {
  vi.useFakeTimers({ toFake: ["setInterval"] });
  const quiet = new WebServer();
  quiet.socket("/stranger", () => {});
  quiet.socket("/player", (socket) => markAuthenticated(socket, 1));
  const address = `ws://127.0.0.1:${await quiet.listen(0, "127.0.0.1")}`;
  const [player, ...others] = [
    new WebSocket(`${address}/player`),
    new WebSocket(`${address}/player`, { autoPong: false }),
    new WebSocket(`${address}/stranger`),
    new WebSocket(`${address}/stranger`),
  ];
  const ended = Promise.all(others.map((socket) => once(socket, "close")));
  await Promise.all([player, ...others].map((socket) => once(socket, "open")));
  // A client that hasn't logged in has no reason to send this much.
  others[2].send(Buffer.alloc(500_000));
  await once(others[2], "close");
  for (let count = 0; count < 4; count++) {
    const ping = once(player, "ping");
    // Reverse proxies close a silent connection after a minute.
    vi.advanceTimersByTime(15_000);
    await ping;
    // Wait until the response has arrived.
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  await ended;
  expect(player.readyState).toBe(WebSocket.OPEN);
  vi.useRealTimers();
  player.terminate();
  quiet.server.close();
});

it("uses the next port if one is taken", async () => {
  const second = new WebServer();
  expect(await second.listen(portNumber, "127.0.0.1")).toBeGreaterThan(portNumber);
  second.server.close();
});
