/*
 * Tests how a SystemInfoClass instance gathers its settings from a configuration service. A stub
 * of net.send answers from the responses table and records each version asked for, so a test fills
 * the table, runs fetchConfig and then compares the requests, the fields of info and what the
 * listener received. fetchConfig steps the scheduler by hand, which lets retries run without real
 * waiting. One test puts the real net.send back and talks to a WebServer on a local port; the last
 * group identifies requests by file path instead of by version.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { net } from "#engine/net";
import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { StorageInterface } from "#scripts/client_core/phone/frame_storage";
import { Log } from "#scripts/client_core/reports/log";
import "#scripts/client_core/settings/remote_config";
import { SystemInfo, SystemInfoClass } from "#scripts/client_core/settings/system_info";
import { serveConfig } from "#server/config";
import { WebServer } from "#server/http";

// The instance isn't kept: it is created for the effects of its constructor, before the tests use
// core.Storage.
new StorageInterface();
const analytics = { ga: vi.fn() };
core.setModule("GALog", analytics);

/**
 * Responses of the configuration service by version: settings, the text of a response, or a status code for a
 * refusal (0: no response).
 */
let responses: Record<string, object | string | number>;
let requests: string[];
let info: SystemInfoClass;
const listener = vi.fn();
/**
 * Scope of the listener, by which afterEach removes it again.
 */
const owner = {};

/**
 * Settings are encoded twice: { gaLimitDay: 6 } becomes an object whose val is the text
 * {"gaLimitDay":6}.
 */
const wrapSettings = (layer: object) => JSON.stringify({ val: JSON.stringify(layer) });

beforeEach(() => {
  vi.spyOn(Log, "e").mockReturnValue();
  vi.spyOn(net, "send").mockImplementation(async (address) => {
    // An address without a ver parameter is recorded by its path, such as /config/s.json.
    const version = new URL(address).searchParams.get("ver") ?? new URL(address).pathname;
    requests.push(version);
    // A version that isn't in the table is refused with 404. The ?? operator keeps a listed 0,
    // which the next line needs.
    const response = responses[version] ?? 404;
    if (response === 0) throw new Error("timeout");
    if (typeof response === "number") return { status: response, statusText: "", text: "" };
    // A text goes out exactly as it is, so a test can send unreadable or unwrapped content; an
    // object is wrapped first.
    return {
      status: 200,
      statusText: "",
      text: typeof response === "string" ? response : wrapSettings(response),
    };
  });
  requests = [];
  // The route has no entry for client 24403, so its default leads to "server 1". Both layers set
  // gaLimitDay, which shows the one that wins.
  responses = {
    "v.route": { default: { default: "server 1" } },
    "server 1": { gaLimitDay: 5, loginUrl: "http://login/" },
    "v3.2.90": { gaLimitDay: 6, powerSavingTime: 9 },
  };
  // A new instance for each test, so that an earlier fetch doesn't count as already done.
  info = new SystemInfoClass();
  Object.assign(info, { storage5: "http://x/", version: "v3.2.90", intClientId: 24403 });
  listener.mockClear();
  analytics.ga.mockClear();
  Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, listener, owner);
});

afterEach(() => {
  Notifier.ignoreScope(owner);
  // This flag is shared between tests, unlike the one on info, and would otherwise stay on after
  // the tests with files.
  SystemInfo.useCdnConfig = undefined;
  vi.restoreAllMocks();
});

/** Fetches the configuration while time passes, and returns how many seconds that took. */
async function fetchConfig(force?: boolean) {
  let done = false;
  let seconds = 0;
  // Not awaited, because the loop below has to keep time moving while the fetch is pending.
  info.getRemoteConfig(force).then(() => {
    done = true;
  });
  while (!done) {
    // A real timeout lets the promise callbacks that are due run before the scheduler moves on by
    // 0.1 s.
    await new Promise((resolve) => setTimeout(resolve));
    scheduler.step(0.1);
    seconds += 0.1;
  }
  return seconds;
}

const getStages = () => analytics.ga.mock.calls.map(([event, { stage }]) => `${event} ${stage}`);

it("applies the server's settings over the defaults, and the client's own settings over both", async () => {
  core.Storage.setItem("NATIVE_FIX_RESTART", 1);
  await fetchConfig();
  expect(requests).toEqual(["v.route", "server 1", "v3.2.90"]);
  expect(info).toMatchObject({ gaLimitDay: 6, powerSavingTime: 9, loginUrl: "http://login/" });
  expect(listener.mock.calls).toEqual([[{ gaLimitDay: 6, loginUrl: "http://login/", powerSavingTime: 9 }]]);
  expect(getStages()).toEqual(["c_fix_load_config start", "c_fix_load_config success"]);
  expect(core.Storage.getItem("NATIVE_FIX_RESTART")).toBe("0");

  // A repeated fetch sends nothing but still notifies, with no changes. Only force requests all
  // three again.
  await fetchConfig();
  expect(requests).toHaveLength(3);
  expect(listener.mock.lastCall).toEqual([{}]);
  await fetchConfig(true);
  expect(requests).toHaveLength(6);
});

// In each row "a" is the right configuration and "b" the one that a wrong match would give. With
// app version "3" the key "3_v3.2.90" goes before "v3.2.90".
it.each([
  ["the client's entry and version", { 24403: { "v3.2.90": "a" }, default: { default: "b" } }, "", "a"],
  ["the entry's default", { 24403: { v1: "b", default: "a" } }, "", "a"],
  ["the default entry", { 1: { default: "b" }, default: { "v3.2.90": "a" } }, "", "a"],
  ["the version together with the app's", { 24403: { "v3.2.90": "b", "3_v3.2.90": "a" } }, "3", "a"],
])("finds its configuration by %s", async (_case, route, appVersion, version) => {
  responses["v.route"] = route;
  info.appVersion = appVersion;
  await info.requestRoute();
  expect(info.serverConfigKey).toBe(version);
});

it("loads from the local server, and reports the changed settings", async () => {
  vi.mocked(net.send).mockRestore();
  const webServer = new WebServer();
  serveConfig(webServer);
  // Port 0 lets the system choose a free port, which listen returns.
  info.storage5 = `http://127.0.0.1:${await webServer.listen(0, "127.0.0.1")}/`;
  await info.getRemoteConfig();
  // Connections that are kept alive would hold the server open after close.
  webServer.server.closeAllConnections();
  webServer.server.close();
  expect(listener.mock.calls).toEqual([[expect.objectContaining({ buglyLogVer: info.buglyLogVer })]]);
  expect(info.buglyLogVer).not.toBe(new SystemInfoClass().buglyLogVer);
});

it("uses the configuration that a tester has selected", async () => {
  info.setForceRouteConfig("server 1");
  await fetchConfig();
  expect(requests).toEqual(["server 1", "v3.2.90"]);
});

describe("if something can't be loaded", () => {
  it("requests the route (the list of configurations) six times, and the client's own settings regardless", async () => {
    responses["v.route"] = 500;
    // Six requests have five pauses between them, so 0.5 s is the least at one step of 0.1 s each.
    expect(await fetchConfig()).toBeGreaterThanOrEqual(0.5);
    expect(requests).toEqual([...Array(6).fill("v.route"), "v3.2.90"]);
    expect(info.powerSavingTime).toBe(9);
    // The client's own settings decide the outcome, although the route failed. The name lacks
    // "fix" because the first test left NATIVE_FIX_RESTART at "0".
    expect(getStages().at(-1)).toBe("c_load_config success");
  });

  it("doesn't repeat a request with an unreadable response", async () => {
    responses["v.route"] = "<p>busy";
    responses["v3.2.90"] = 500;
    await fetchConfig();
    expect(requests).toEqual(["v.route", "v3.2.90"]);
    expect(listener.mock.calls).toEqual([[{}]]);
  });

  it("retries the client's own settings five times, then continues with the server's", async () => {
    responses["v3.2.90"] = 0;
    await fetchConfig();
    // One request and five repeats.
    expect(requests.filter((version) => version === "v3.2.90")).toHaveLength(6);
    expect(listener.mock.calls).toEqual([[{ gaLimitDay: 5, loginUrl: "http://login/" }]]);
    expect(getStages().at(-1)).toBe("c_load_config failed");
  });

  it("notifies callers that wait for a forced fetch after an earlier success", async () => {
    await fetchConfig();
    // The stub reads this variable at each request, so everything is refused with 404 from here
    // on.
    responses = {};
    await fetchConfig(true);
    expect(listener.mock.lastCall).toEqual([{}]);
    expect(listener).toHaveBeenCalledTimes(2);
  });
});

describe("from files", () => {
  beforeEach(() => {
    SystemInfo.useCdnConfig = true;
    info.useCdnConfig = true;
    // The route and the server's settings are plain JSON in files, hence texts; the client's own
    // settings are still wrapped in val, hence an object.
    responses = {
      "/config/v.route.json": JSON.stringify({ default: { default: "s" } }),
      "/config/s.json": JSON.stringify({ gaLimitDay: 5 }),
      "/config/intClientId/24403/v3.2.90.json": { gaLimitDay: 6 },
    };
  });

  it("reads the route, the server's settings and the client's own settings", async () => {
    await fetchConfig();
    expect(info.gaLimitDay).toBe(6);
  });

  // A refusal with 403 or 404 counts as having no settings of one's own, while no response or a
  // server error is a failure. The server's value 5 stays in each case.
  it.each([
    [403, true],
    [404, true],
    [0, false],
    [500, false],
  ])("treats status %d for the client's own settings as a success: %s", async (status, success) => {
    responses["/config/intClientId/24403/v3.2.90.json"] = status;
    await fetchConfig();
    expect(info.configState === true).toBe(success);
    expect(info.gaLimitDay).toBe(5);
  });
});
