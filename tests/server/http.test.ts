import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { request } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import { serveFolder } from "#server/files";
import { Port } from "#server/http";

const port = new Port();
let place: string;
let number: number;

beforeAll(async () => {
  place = mkdtempSync(join(tmpdir(), "port-"));
  mkdirSync(join(place, "site"));
  writeFileSync(join(place, "secret.json"), "{}");
  writeFileSync(join(place, "site/index.html"), "<p>game</p>");
  writeFileSync(join(place, "site/code-1a.js"), "let a = 1;");
  writeFileSync(join(place, "site/code-1a.js.gz"), "packed");
  port.route("/", serveFolder(join(place, "site")));
  port.route("/lobby/", (_request, response) => void response.end("lobby"));
  port.route("/lobby/broken", () => {
    throw new Error("on purpose");
  });
  port.socket("/game", (socket) => socket.on("message", (data) => socket.send(data)));
  port.socket("/talk", (_socket, _request, { searchParams }) => {
    throw new Error(`on purpose ${searchParams.get("why")}`);
  });
  number = await port.open(0, "127.0.0.1");
});

afterAll(() => {
  port.server.closeAllConnections();
  port.server.close();
  rmSync(place, { recursive: true });
});

/** Sends the path as it stands, which `fetch` would tidy up. */
async function get(path: string, headers: Record<string, string> = {}) {
  const asked = request({ port: number, host: "127.0.0.1", path, headers }).end();
  const [answer] = await once(asked, "response");
  let text = "";
  for await (const part of answer) text += part;
  return { status: answer.statusCode, headers: answer.headers, text };
}

it("serves the built client, packed where it can be, for as long as names tell the content", async () => {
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
  // No part of anything: then all of it.
  expect(await get("/code-1a.js", { range: "bytes=5-2" })).toMatchObject({ status: 200, text: "let a = 1;" });
});

it("serves nothing beside its folder", async () => {
  for (const path of ["/../secret.json", "/%2e%2e/secret.json", "/..%2fsecret.json", "/%zz", "/none.js"])
    expect(await get(path)).toMatchObject({ status: 404, text: "Not found" });
});

it("gives a path to the service that claims most of it, and outlives its errors", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  expect((await get("/lobby/find?uid=7")).text).toBe("lobby");
  expect((await get("/lobby/broken?token=secret")).status).toBe(500);
  expect(log.mock.calls.join()).not.toContain("secret");
  log.mockRestore();
});

it("opens sockets on the paths of services only", async () => {
  const socket = new WebSocket(`ws://127.0.0.1:${number}/game`);
  await once(socket, "open");
  socket.send("hello");
  expect(String((await once(socket, "message"))[0])).toBe("hello");
  socket.close();
  const [error] = await once(new WebSocket(`ws://127.0.0.1:${number}/other`), "error");
  expect(error.message).toMatch(/hang up|ECONNRESET/);
});

it("reads an address once, and outlives a talk that fails", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const socket = new WebSocket(`ws://127.0.0.1:${number}/game`, {
    finishRequest: (asked) => void asked.end(),
  });
  await once(socket, "open");
  const odd = request({
    ...{ port: number, host: "127.0.0.1", path: "//a:99999/../../talk?why=now" },
    headers: {
      ...{ connection: "Upgrade", upgrade: "websocket", "sec-websocket-version": "13" },
      "sec-websocket-key": "dGhlIHNhbXBsZSBub25jZQ==",
    },
  }).end();
  const [, line] = await once(odd, "upgrade");
  // Nobody listens to him, and what he sends is no message.
  line.write(Buffer.alloc(20, 0xff));
  await once(line.resume(), "close");
  expect(log.mock.calls.join()).toContain("on purpose now");
  socket.send("still there");
  expect(String((await once(socket, "message"))[0])).toBe("still there");
  socket.close();
  log.mockRestore();
});

it("lets only its own pages open sockets, by whatever name they were asked for", async () => {
  const open = (origin: string) =>
    new Promise<boolean>((resolve) => {
      const socket = new WebSocket(`ws://127.0.0.1:${number}/game`, { origin });
      socket.on("open", () => resolve(true)).on("error", () => resolve(false));
    });
  expect(await open(`http://127.0.0.1:${number}`)).toBe(true);
  expect(await open("http://elsewhere.example")).toBe(false);
  expect(await open("null")).toBe(false);
  expect(await open(`http://localhost:${number}`)).toBe(true);
  expect(await open("http://localhost.example")).toBe(false);
  const name = "my-computer:5000";
  expect(await open(`http://${name}`)).toBe(false);
  await get("/", { host: name });
  expect(await open(`http://${name}`)).toBe(true);
});

it("takes the next port when one is taken", async () => {
  const second = new Port();
  expect(await second.open(number, "127.0.0.1")).toBeGreaterThan(number);
  second.server.close();
});
