/*
 * Checks the HTTP client against a mocked `net.send`, so that most requests get prepared answers
 * and touch no network. A test sets the answer with `respond`, starts a request, and compares
 * either the arguments that reached `net.send` or the callbacks that `recordCallbacks` collected.
 * The log hook gathers the client's log lines, so that a test can search them for secrets. The
 * mock is installed again before each test, because the last one puts the real function back to
 * try it on a local server.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { net } from "#engine/net";
import { HTTP } from "#scripts/client_core/network/http";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/**
 * Has to be read while the module loads, since `beforeEach` overwrites `net.send` before the first
 * test runs.
 */
const sendForReal = net.send;
const send = vi.fn<typeof net.send>();
const respond = (text: string, status = 200, statusText = "") =>
  send.mockResolvedValue({ status, statusText, text });

/** Returns everything that a request reports to its caller, in the order of the calls. */
async function recordCallbacks(sendRequest: (callbacks: object) => void) {
  const events: unknown[] = [];
  sendRequest({
    onSuccess: (data: unknown) => events.push(data),
    onFail: (reason: string) => events.push(`failed: ${reason}`),
  });
  // Holds the client to asynchronous callbacks: nothing may be reported before the request
  // function has returned.
  expect(events).toEqual([]);
  await vi.waitFor(() => expect(events).not.toEqual([]));
  // Waits one more timer turn after the first report, so that a wrong second one would still be
  // recorded. Without it, the tests below couldn't show that a request ends once.
  await new Promise((resolve) => setTimeout(resolve));
  return events;
}

let logLines: string[];

beforeEach(() => {
  net.send = send;
  logLines = [];
  Log.setCustomFunc((args) => logLines.push(Log.dump(...args)));
  vi.spyOn(console, "error").mockReturnValue();
});

afterEach(() => {
  Log.setCustomFunc(undefined);
  SystemInfo.useCdnConfig = undefined;
});

describe("a request ends once", () => {
  it.each([
    ["with its response", '{"ret":0}', 200, { ret: 0 }],
    ["with a refusal", "", 404, "failed: Not Found"],
    ["with an error if the response isn't JSON", "<p>busy", 200, "failed: JSON.parse error"],
  ])("%s", async (_case, text, status, expected) => {
    // The status text is sent in each case, but it shows up only for the refusal, where the body
    // is empty and "Not Found" becomes the reason.
    respond(text, status, "Not Found");
    expect(await recordCallbacks((callbacks) => HTTP.get("http://x/", callbacks))).toEqual([expected]);
  });

  it("without a response", async () => {
    send.mockRejectedValue(new Error("timeout"));
    expect(await recordCallbacks((callbacks) => HTTP.post("http://x/", callbacks))).toEqual([
      "failed: timeout",
    ]);
  });

  it("even if the caller's callback throws an error", async () => {
    respond("{}");
    const onFail = vi.fn();
    const broken = vi.fn(() => {
      throw new Error("on purpose");
    });
    HTTP.get("http://x/", { onSuccess: broken, onFail });
    await vi.waitFor(() => expect(broken).toHaveBeenCalled());
    // Gives a wrong `onFail` time to arrive. An error in the caller's own `onSuccess` must not be
    // reported back as a failed request.
    await new Promise((resolve) => setTimeout(resolve));
    expect(onFail).not.toHaveBeenCalled();
  });
});

// Parameters follow a "?" if the address has none, else a "&", which is left out if the address
// already ends with one. After a bare "?" the "&" is still added, giving "?&c=2". Values are
// percent-encoded, while an array is appended as JSON without a name.
it.each([
  ["http://x/a", { c: 2, d: "x" }, "http://x/a?c=2&d=x"],
  ["http://x/a?b=1", { c: 2 }, "http://x/a?b=1&c=2"],
  ["http://x/a?", { c: 2 }, "http://x/a?&c=2"],
  ["http://x/a?b=1&", { c: 2 }, "http://x/a?b=1&c=2"],
  ["http://x/a", { name: "Ann & Bo+#1" }, "http://x/a?name=Ann%20%26%20Bo%2B%231"],
  ["http://x/a", [1, 2], "http://x/a?[1,2]"],
  ["http://x/a", undefined, "http://x/a"],
])("requests %s with %o", (address, params, requestUrl) => {
  respond("{}");
  HTTP.get(address, {}, params);
  // There is nothing to wait for: the request is handed to `net.send` before `HTTP.get` returns.
  expect(send).toHaveBeenLastCalledWith(
    requestUrl,
    expect.objectContaining({ method: "GET", body: undefined }),
  );
});

// `headers` is a plain content type here, not an object. It also decides how the body is written:
// without one, fields are form-encoded, so { a: "x y" } becomes "a=x%20y".
it.each([
  [undefined, { a: "x y" }, "application/x-www-form-urlencoded", "a=x%20y"],
  ["text/plain", "a\tb", "text/plain", "a\tb"],
  ["application/json", { a: 1 }, "application/json", '{"a":1}'],
])("posts a body of type %s", (headers, body, type, text) => {
  respond("{}");
  HTTP.post("http://x/", { headers }, body);
  expect(send).toHaveBeenLastCalledWith("http://x/", {
    method: "POST",
    headers: { "content-type": type },
    body: text,
  });
});

it("logs no secrets", async () => {
  const address = "http://x/?userId=7&password=s3cret&author_code=s3cret&access_token=s3cret";
  respond('{"token":"s3cret","result":{"authorCode":"s3cret"}}');
  await recordCallbacks((callbacks) => HTTP.get(address, callbacks));
  // A response that can't be parsed takes the failure path, whose log lines must not quote the
  // text either.
  respond("s3cret is no JSON");
  await recordCallbacks((callbacks) => HTTP.post(address, callbacks));
  expect(logLines.join()).toContain("userId=7&password=***");
  expect(logLines.join()).not.toContain("s3cret");
});

describe("the client's configuration", () => {
  const requestConfig = (params: Record<string, unknown>) =>
    new Promise((resolve) => HTTP.getClientConfig("http://x/config/", (...args) => resolve(args), params));

  it("is returned with its status, or with 0 if there is no response", async () => {
    respond("gone", 404);
    expect(await requestConfig({ key: "a b", ver: "v1" })).toEqual([404, "gone"]);
    expect(send.mock.lastCall?.[0]).toBe("http://x/config/?key=a%20b&ver=v1");
    send.mockRejectedValue(new Error("timeout"));
    expect(await requestConfig({})).toEqual([0, ""]);
  });

  it("is read from a file if the configuration is stored in files", async () => {
    SystemInfo.useCdnConfig = true;
    respond("{}");
    expect(await requestConfig({ key: "a", ver: "v1" })).toEqual([200, "{}"]);
    // The version turns into the file name, and the key isn't sent. The time differs from run to
    // run, so only its digits are matched.
    expect(send.mock.lastCall?.[0]).toMatch(/^http:\/\/x\/config\/v1\.json\?time=\d+$/);
    send.mockRejectedValue(new Error("timeout"));
    expect(await requestConfig({})).toEqual([0, ""]);
  });
});

it("distinguishes a timeout and a refused connection from a response", async () => {
  net.send = sendForReal;
  const server = createServer((request, response) => {
    // "/silent" is left without an answer, which is what lets the 50 ms timeout below expire.
    if (request.url !== "/silent") response.writeHead(503, "Busy").end("later");
  });
  // Port 0 makes the system pick a free port, which is read from the server afterwards.
  await once(server.listen(0, "127.0.0.1"), "listening");
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  expect(await net.send(address)).toEqual({ status: 503, statusText: "Busy", text: "later" });
  await expect(net.send(`${address}/silent`, { timeoutMs: 50 })).rejects.toThrow(/^timeout$/);
  // A server reports its close only after its connections have ended, so they are cut first.
  server.closeAllConnections();
  await once(server.close(), "close");
  // Nothing listens on the port any more, so the connection is refused.
  await expect(net.send(address)).rejects.toThrow(/^error$/);
});
