import { execFile } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, readFileSync, rmSync, statSync } from "node:fs";
import { request } from "node:http";
import { connect } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { clock } from "#engine/clock";
import { host } from "#engine/host";
import { type HttpResponse, net } from "#engine/net";
import { scheduler } from "#engine/scheduler";
import { vault } from "#engine/storage";
import { Accounts as DeviceAccounts } from "#phone_app/accounts";
import { MockApp } from "#phone_app/mock_app";
import type { DialogOptions } from "#phone_app/native_dialog";
import { repeatWhile } from "#server/repeat_while";
import "#scripts/client_core/main";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { type Purchase, serveAccounts } from "#server/account_service";
import { type Account, Accounts, prepareInspectionCopy } from "#server/accounts";
import { serveConfig } from "#server/config";
import { WebServer } from "#server/http";
import { SignUpLimit } from "#server/sign_ups";
import { packToBuffer, Store } from "#server/store";

const folder = mkdtempSync(join(tmpdir(), "accounts-"));
const credit = vi.fn((_purchase: Purchase) => true);
const hasReceivedAll = vi.fn(async (_userId: number) => true);
const webServer = new WebServer();
const store = new Store(folder);
const accounts = new Accounts(store);
let address: string;

beforeAll(async () => {
  serveConfig(webServer);
  serveAccounts(webServer, accounts, credit, hasReceivedAll);
  address = `http://127.0.0.1:${await webServer.listen(0, "127.0.0.1")}/`;
});

afterAll(() => {
  webServer.server.closeAllConnections();
  webServer.server.close();
  rmSync(folder, { recursive: true });
});

/** Label of the button after the names of a browser's players. */
const HAVE_CODE = "I have a sign-in code";

type AppCallback = [callback: string, value: Record<string, unknown>];

/** Callbacks that the phone app has called, with their values. */
let responses: AppCallback[];
let questions: DialogOptions[];
/** Whether the player agrees, or the number of the button that they choose. */
let agrees: boolean | number;
/** Texts that the player enters, in order. Without one, the player leaves the dialog. */
let typedTexts: (string | undefined)[];
/** The browser's cookies, by name. */
let cookies: Record<string, string>;

/** Continues in another browser, which has stored nothing. */
function changeBrowser() {
  cookies = {};
}

/** Sends the cookies with each request, and keeps those that the server sets. */
async function fetchWithCookies(send: typeof fetch, address: string, options?: RequestInit) {
  const cookie = Object.entries(cookies).map((entry) => entry.join("="));
  const headers = { cookie: ["theme=dark", ...cookie].join("; "), ...options?.headers };
  const response = await send(address, { ...options, headers });
  for (const text of response.headers.getSetCookie()) {
    const [, name, value, seconds] = /^([^=]+)=([^;]*); Max-Age=(\d+)/.exec(text) ?? [];
    if (seconds === "0") delete cookies[name];
    else cookies[name] = value;
  }
  return response;
}

beforeEach(() => {
  responses = [];
  questions = [];
  agrees = true;
  typedTexts = [];
  changeBrowser();
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", (address: string, options?: RequestInit) =>
    fetchWithCookies(fetch, address, options),
  );
  const SDK = new Proxy(
    {},
    { get: (_, name: string) => (value: AppCallback[1]) => responses.push([name, value]) },
  );
  vi.stubGlobal("and", { SDK });
});

afterEach(() => vi.unstubAllGlobals());

function startApp() {
  const app = new MockApp(
    async (question) => {
      questions.push(question);
      return Number(agrees);
    },
    async (question, typed) => {
      questions.push({ ...question, code: typed });
      return typedTexts.shift();
    },
  );
  const call = async (method: string, ...texts: string[]) => {
    responses = [];
    app.call("", method, ...texts);
    expect(responses).toEqual([]);
    // The app also reports the new login if it creates a sign-in code.
    const isResponse = ([callback]: AppCallback) => method !== "bindAccount" || callback === "onBindResult";
    await vi.waitFor(
      () => {
        scheduler.step(1);
        expect(responses.some(isResponse)).toBe(true);
      },
      { interval: 10 },
    );
    return responses.find(isResponse) as AppCallback;
  };
  app.call("", "initSDK", JSON.stringify({ loginUrl: address }));
  return { app, call };
}

const get = async (path: string) => (await fetch(address + path)).json();

/** Signs in as another tab of the same browser. */
function signInElsewhere(fields: Record<string, string>) {
  const tab = new DeviceAccounts(async () => undefined);
  tab.baseAddress = address;
  return tab.signIn("guest", { guest: "known", ...fields });
}

let lastSeen = 0;

/** Creates a player who has reached this stage, by default one with hours of play. */
function signUp(userId: number, stage = 220102011) {
  const name = `Player ${userId}`;
  store.putSummary(userId, name, packToBuffer({ name, stage, lastSeen: ++lastSeen }));
  store.commit();
  return accounts.login(userId, "s3cret") as Account;
}

/** Opens the game as the browser's player, and taps "Switch Account". Returns the token for the way back. */
async function signOut() {
  const { app, call } = startApp();
  const [, { token }] = await call("loginHwGuest");
  app.call("", "logoutAccount");
  await host.unfinishedWork;
  return String(token);
}

it("keeps a guest's account, even after a restart of the server", async () => {
  const send = vi.spyOn(net, "send");
  const [callback, guest] = await startApp().call("loginHwGuest");
  expect(callback).toBe("onLoginResult");
  expect(send.mock.calls[0][0], "the address must not contain the password").toBe(
    `${address}open/v6/user/LoginByUserIdPasswd`,
  );
  send.mockRestore();
  expect(guest).toMatchObject({
    loginChannelTypeS: "device",
    snsId: "",
    tcpsrv: { ip: "127.0.0.1", wsport: Number(new URL(address).port) },
  });
  const { call } = startApp();
  expect((await call("loginByToken", String(guest.token)))[1].userId).toBe(guest.userId);
  expect(new Accounts(new Store(folder)).isAuthor(Number(guest.userId), String(guest.authorCode))).toBe(true);
});

it("remembers the player by a cookie that only the server can read, and nowhere else", async () => {
  const setCookies = vi.spyOn(Headers.prototype, "getSetCookie");
  const [, guest] = await startApp().call("loginHwGuest");
  const [firstCookies, ...laterCookies] = setCookies.mock.results.map(({ value }) => value);
  setCookies.mockRestore();
  const pattern = /^gloops-\w{8}=[\w-]{22}; Max-Age=34560000; Path=\/open\/.*; HttpOnly; SameSite=Strict$/;
  expect(firstCookies).toEqual([expect.stringMatching(pattern)]);
  const [[name, value]] = Object.entries(cookies);
  const [secret] = value.split(".");
  expect(firstCookies[0], "two tabs that open at the same time share the secret").toContain(`=${secret};`);
  expect(laterCookies.flat()).toEqual([expect.stringContaining(`=${secret}.`)]);
  const stored = readFileSync(`${store.file}-wal`, "latin1") + readFileSync(store.file, "latin1");
  expect([guest.token, guest.jwttoken, vault.get("host_account_guest"), stored].join()).not.toContain(secret);
  // A page that has lost everything asks for a new player, or names one from another database.
  expect((await startApp().call("loginHwGuest"))[1].userId).toBe(guest.userId);
  expect((await startApp().call("loginByToken", "guest 999"))[1].userId).toBe(guest.userId);
  expect(questions).toEqual([]);
  cookies[name] = "guessed";
  agrees = false;
  expect((await startApp().call("loginHwGuest"))[1].userId).not.toBe(guest.userId);
  expect(statSync(store.file).mode & 0o077, "only the owner may read the key").toBe(0);
});

it("takes over accounts that older versions have stored, and removes them once there is a cookie", async () => {
  for (const userId of [20, 21]) accounts.login(userId, "s3cret");
  const storeAccount = (kind: string, userId: number) =>
    vault.set(`host_account_${kind}`, JSON.stringify({ userId, password: "s3cret", token: `t${userId}` }));
  await storeAccount("guest", 20);
  await storeAccount("google", 21);
  const visits = [
    ["loginByToken", "t21", 21],
    ["loginByToken", "google 21", 21],
    ["loginHwGuest", "", 20],
    ["loginByToken", "guest 20", 20],
  ] as const;
  const found: unknown[] = [];
  for (const [method, token] of visits) {
    const [, { userId }] = await startApp().call(method, token);
    found.push([
      userId,
      vault.get("host_account_guest") !== undefined,
      vault.get("host_account_google") !== undefined,
    ]);
  }
  expect(found).toEqual([
    [21, true, true],
    [21, true, false],
    [20, true, false],
    [20, false, false],
  ]);
  expect(questions).toEqual([]);
  // Without https, older versions have only stored cookies.
  const [guest, google] = [28, 29].map((id) => `${id}.${signUp(id).token}`);
  cookies = { guest, google };
  expect((await startApp().call("loginHwGuest"))[1].userId).toBe(28);
  await signOut();
  agrees = 1;
  expect((await startApp().call("loginHwGuest"))[1].userId).toBe(29);
  expect(questions).toMatchObject([{ yes: ["Player 29", "Player 28", HAVE_CODE] }]);
});

it("asks only once for the player of a stored account that has ended", async () => {
  accounts.login(33, "s3cret");
  accounts.replaceCode(33);
  await vault.set("host_account_guest", JSON.stringify({ userId: 33, password: "s3cret" }));
  agrees = false;
  for (let visit = 0; visit < 2; visit++) await startApp().call("loginHwGuest");
  expect(questions).toMatchObject([
    { text: expect.stringMatching(/enter your sign-in code/), yes: [HAVE_CODE], no: "New player" },
  ]);
});

it("doesn't open a player again who has signed out while the game was at another port", async () => {
  const [, guest] = await startApp().call("loginHwGuest");
  signUp(Number(guest.userId));
  // The page has stored this token at the first port. Signing out at another one doesn't remove it.
  await vault.set("android_storage_token", String(guest.token));
  onTestFinished(() => vault.set("android_storage_token", ""));
  await signOut();
  signUp(39);
  await signInElsewhere({ userId: "39", password: "s3cret" });
  expect((await startApp().call("loginByToken", String(guest.token)))[1].userId).toBe(39);
  await signOut();
  expect(questions).toEqual([]);
  await startApp().call("loginByToken", String(guest.token));
  expect(questions).toMatchObject([{ text: "Who is playing?" }]);
});

it("keeps the player of an open page that reconnects after another tab has signed in somebody else", async () => {
  const { call } = startApp();
  const [, guest] = await call("loginHwGuest");
  await vault.set("android_storage_token", String(guest.token));
  onTestFinished(() => vault.set("android_storage_token", ""));
  accounts.login(40, "s3cret");
  await signInElsewhere({ userId: "40", password: "s3cret" });
  expect((await call("loginByToken", String(guest.token)))[1].userId).toBe(guest.userId);
});

it("keeps a browser's login if the host starts the game with another folder by mistake", async () => {
  const otherServer = new WebServer();
  serveAccounts(otherServer, new Accounts(new Store(join(folder, "other"))));
  const otherPort = await otherServer.listen(0, "127.0.0.1");
  onTestFinished(() => void otherServer.server.close());
  const names: string[] = [];
  for (const port of [new URL(address).port, otherPort]) {
    const url = `http://127.0.0.1:${port}/open/v6/user/LoginByUserIdPasswd`;
    const sent = request(url, { method: "POST", headers: { host: "games.example" } });
    const [response] = await once(sent.end("userId=5&password=mine&guest=new"), "response");
    names.push(response.headers["set-cookie"][0].split("=")[0]);
  }
  expect(names[0]).not.toBe(names[1]);
});

it("stores the account if the browser refuses the cookie, as within another site's page", async () => {
  vi.spyOn(Headers.prototype, "getSetCookie").mockReturnValue([]);
  onTestFinished(() => void vi.restoreAllMocks());
  const { app, call } = startApp();
  const [, { userId, token }] = await call("loginHwGuest");
  await vi.waitFor(() => expect(vault.get("host_account_guest")).toBeDefined());
  expect(questions, "no warning that the player will be lost").toEqual([]);
  const leave = () => {
    app.call("", "logoutAccount");
    return host.unfinishedWork;
  };
  await leave();
  expect(vault.get("host_account_guest"), "nothing else opens the player again").toBeDefined();
  for (let visit = 0; visit < 2; visit++) {
    expect((await call("loginByToken", `${token}`))[1].userId).toBe(userId);
    await call("bindAccount", "google");
  }
  await leave();
  expect(vault.get("host_account_guest"), "only the code opens the player again").toBeUndefined();
});

it("says if the browser keeps no player, who can then still get a sign-in code", async () => {
  vi.spyOn(Headers.prototype, "getSetCookie").mockReturnValue([]);
  onTestFinished(() => void vi.restoreAllMocks());
  // Without https, the page can't encrypt an account, so it doesn't store one.
  vi.stubGlobal("crypto", { getRandomValues: crypto.getRandomValues.bind(crypto) });
  const { call } = startApp();
  const [, { userId }] = await call("loginHwGuest");
  expect(questions).toMatchObject([{ text: expect.stringMatching(/can't keep your player here/) }]);
  expect((await call("bindAccount", "google"))[1].code).toBe(0);
  const [, code] = `${questions.at(-1)?.code}`.split("#");
  expect(accounts.loginByCode(code)?.userId).toBe(userId);
});

it("creates one guest for two pages that log in at the same time", async () => {
  let last: Promise<unknown> = Promise.resolve();
  const request = (_name: string, work: () => Promise<unknown>) => {
    last = last.then(work);
    return last;
  };
  vi.stubGlobal("navigator", { locks: { request } });
  const pages = [1, 2].map(() => new DeviceAccounts(async () => undefined));
  for (const page of pages) page.baseAddress = address;
  const [firstAccount, secondAccount] = await Promise.all(pages.map((page) => page.login("guest")));
  expect(firstAccount.userId).toBe(secondAccount.userId);
});

it("doesn't replace an account that can't be read at the moment", async () => {
  const stored: Record<string, string> = { host_account_google: "sealed:AAAA" };
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, text: string) => Object.assign(stored, { [key]: text }),
    removeItem: (key: string) => delete stored[key],
  });
  const { call } = startApp();
  expect((await call("loginHwGoogle"))[1]).toEqual({ unreadable: true });
  // The token can't be read at the moment either.
  expect((await call("loginByToken", ""))[1]).toEqual({ unreadable: true });
  expect(stored).toEqual({ host_account_google: "sealed:AAAA" });
});

it("keeps the player if a proxy responds in place of the server", async () => {
  const send = vi.spyOn(net, "send").mockResolvedValueOnce({ status: 502, statusText: "", text: "{}" });
  expect([await startApp().call("loginByToken", "guest 5"), questions]).toEqual([["onLoginResult", {}], []]);
  send.mockRestore();
});

it("refuses a wrong password, and doesn't store passwords", async () => {
  const login = (query: string) => get(`open/v6/user/LoginByUserIdPasswd?${query}`);
  expect((await login("userId=7&password=s3cret")).result.userId).toBe(7);
  expect(await login("userId=7&password=guess")).toEqual({ ret: 1, players: [] });
  expect(await login("userId=constructor&password=s3cret")).toEqual({ ret: 1, players: [] });
  expect(readFileSync(`${store.file}-wal`, "utf8") + readFileSync(store.file, "utf8")).not.toContain(
    "s3cret",
  );
});

it("issues other tokens in a copy of the game, which aren't valid in the game itself", () => {
  const { token = "" } = accounts.login(9, "mine") ?? {};
  store.copyTo(join(folder, "copy"));
  const copy = new Store(join(folder, "copy"));
  prepareInspectionCopy(copy, 9);
  const found = new Accounts(copy).login(9, "copy");
  expect(found).toMatchObject({ userId: 9, token: expect.not.stringMatching(token) });
});

it("only lets the game's own page change its cookies", async () => {
  const path = `${address}open/v6/user/LoginByUserIdPasswd`;
  accounts.login(5, "mine");
  const fields = `guest=known&code=${accounts.replaceCode(5)}`;
  const setsCookie = async (origin: string) =>
    (await fetch(path, { method: "POST", body: fields, headers: { origin } })).headers.has("set-cookie");
  expect([await setsCookie(new URL(address).origin), await setsCookie("http://127.0.0.1:1")]).toEqual([
    true,
    false,
  ]);
  cookies = { guest: "72.forged" };
  await fetch(path, { method: "POST", body: "guest=new" });
  expect(accounts.hasAccount(72), "a forged cookie creates no account").toBe(false);
  // Requests for links and images have no origin.
  expect((await fetch(`${path}?${fields}`)).headers.has("set-cookie")).toBe(false);
});

it("limits the sign-ups per address, without affecting other addresses", async () => {
  const signUps = new SignUpLimit();
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const start = Math.floor(clock.steady());
  const time = vi.spyOn(clock, "steady").mockReturnValue(start);
  let lastId = 0;
  const take = (address: string, count = 1) =>
    Array.from({ length: count }, () => signUps.take(address, `${++lastId}`)).filter(Boolean).length;
  expect(take("203.0.113.9", 400)).toBe(300);
  expect([take("203.0.113.8"), take("127.0.0.1", 400), take("::1", 400)]).toEqual([1, 400, 400]);
  // One person can have all addresses with the same prefix, however they are written.
  for (const [first, same, other] of [
    ["2001:db8:1:2::5", "2001:db8:1:2:3:4:5:6", "2001:db8:1:3::5"],
    ["2001:db8::5", "2001:db8::6:0:0:1", "2001:db8::6:0:0:0:1"],
  ])
    expect([take(first, 300), take(same), take(other)]).toEqual([300, 0, 1]);
  time.mockReturnValue(start + 10_000);
  expect(take("203.0.113.9", 400)).toBe(10);
  const pupil = "100000";
  const attempts = [0, 3000, 5000].map((milliseconds) => {
    time.mockReturnValue(start + 10_000 + milliseconds);
    take("203.0.113.9", 400);
    return signUps.take("203.0.113.9", pupil);
  });
  expect(attempts, "a script can't keep out a player who waits").toEqual([false, false, true]);
  time.mockReturnValue(start + 3_600_000);
  expect(take("203.0.113.9", 400)).toBe(300);
  expect(warn.mock.calls, "one warning for the host").toEqual([[expect.any(String), "203.0.113.9"]]);

  vi.spyOn(SignUpLimit.prototype, "take").mockReturnValue(false);
  const login = (userId: number) =>
    fetch(`${address}open/v6/user/LoginByUserIdPasswd?userId=${userId}&password=s3cret&guest=new`);
  accounts.login(70, "s3cret");
  expect([(await login(70)).status, (await login(71)).status, accounts.hasAccount(71)]).toEqual([
    200,
    429,
    false,
  ]);
  // Each new browser takes space in the store, too, whoever signs in there.
  cookies = { [`gloops-${accounts.databaseId}`]: "new" };
  const body = "guest=known&userId=70&password=s3cret";
  const path = `${address}open/v6/user/LoginByUserIdPasswd`;
  expect((await fetch(path, { method: "POST", body })).status).toBe(429);
  // Without a player, nothing is stored. A script mustn't use up the limit in this way.
  expect((await fetch(path, { method: "POST", body: "guest=new" })).status).toBe(200);
  // An invalid user ID doesn't count toward the limit.
  expect((await login(-1)).status).toBe(200);
  vi.restoreAllMocks();
});

it("repeats a sign-up that has to wait, without asking the player", async () => {
  const take = vi.spyOn(SignUpLimit.prototype, "take").mockReturnValueOnce(false).mockReturnValueOnce(false);
  const [, guest] = await startApp().call("loginHwGuest");
  expect(take.mock.calls.map(([, userId]) => userId)).toEqual(Array(3).fill(`${guest.userId}`));
  take.mockRestore();
});

it("doesn't create an account that can't be saved, even at a second attempt", () => {
  const lockedFolder = join(folder, "taken");
  const store = new Store(lockedFolder);
  const unsavedAccounts = new Accounts(store);
  const commit = vi.spyOn(store, "commit").mockImplementation(() => {
    throw new Error("the disk is full");
  });
  for (let attempt = 0; attempt < 2; attempt++) expect(() => unsavedAccounts.login(7, "s3cret")).toThrow();
  commit.mockRestore();
  expect(unsavedAccounts.login(7, "another")).toBeDefined();
});

it.each([
  ["games.example:8080", "https", "https://games.example:8080/"],
  ["192.168.1.5", "http", "http://192.168.1.5/"],
  // Other devices can't open this name, but the address on which the server listens.
  ["localhost:8080", "http", "http://127.0.0.1:8080/"],
])("tells a page at %s by %s where other devices find the game", async (host, scheme, expected) => {
  const path = new URL("open/v6/user/LoginByUserIdPasswd?userId=8&password=s3cret", address);
  const sent = request(path, { headers: { host, "x-forwarded-proto": scheme } }).end();
  const [response] = await once(sent, "response");
  expect(JSON.parse(String(await response.toArray())).result.address).toBe(expected);
});

describe("the address of the game server", () => {
  const lobby = "/api/gloop/lobby/v1/get_server_info";
  const requestServerInfo = async (userId: number, headers: Record<string, string> = {}) => {
    const path = `${lobby}?user_id=${userId}&author_code=${accounts.login(8, "s3cret")?.authorCode}`;
    const clientRequest = request(new URL(path, address), { headers }).end();
    const [answer] = await once(clientRequest, "response");
    return JSON.parse(String(await answer.toArray()));
  };

  it("is only returned for a valid login", async () => {
    expect(await requestServerInfo(9)).toEqual({ ret: 1 });
  });

  it.each<[host: string, scheme: string, expected: string, origin?: string]>([
    ["192.168.1.5:8080", "http", "ws://192.168.1.5:8080"],
    ["192.168.1.5", "http", "ws://192.168.1.5"],
    ["my-computer:8080", "http", "ws://127.0.0.1:8080"],
    ["games.example", "https", "wss://games.example"],
    ["games.example:8443", "https", "wss://games.example:8443"],
    ["192.168.1.5", "https", "wss://192.168.1.5"],
    // The page uses https, but the reverse proxy forwards its requests over http.
    ["games.example", "http", "wss://games.example", "https://games.example"],
  ])("follows the address of the page: %s by %s", async (host, scheme, expected, origin) => {
    const response = await requestServerInfo(8, {
      host,
      "x-forwarded-proto": scheme,
      ...(origin && { origin }),
    });
    core.SDK.initWebSocketUrl(response);
    expect(new URL(SystemInfo.webSocketUrl).origin).toBe(expected);
  });
});

describe("a browser that several players share", () => {
  /** Starts as a new player, whose name others see as soon as they have played. */
  async function playAsNew() {
    agrees = false;
    const [, { userId }] = await startApp().call("loginHwGuest");
    signUp(Number(userId));
    return userId;
  }

  it("offers each player without a sign-in code by name, and goes back to the last one", async () => {
    const first = await playAsNew();
    const wayBack = await signOut();
    expect(questions, "signing out asks nothing").toEqual([]);
    expect((await startApp().call("loginByToken", wayBack))[1].userId).toBe(first);
    await signOut();
    const second = await playAsNew();
    expect(second).not.toBe(first);
    await signOut();
    expect(questions).toMatchObject([
      { text: "Who is playing?", yes: [`Player ${first}`, HAVE_CODE], no: "New player" },
    ]);
    agrees = 2;
    expect((await startApp().call("loginHwGuest"))[1].userId).toBe(first);
    expect(questions.at(-1)?.yes).toEqual([`Player ${second}`, `Player ${first}`, HAVE_CODE]);
  });

  it("tells players of the same name apart by the time when they last played", async () => {
    const lastSeen = [35, 36, 37].map((minutes) => Date.UTC(2027, 0, 1, 8, minutes) / 1000);
    for (const [index, name] of ["Max", "Max", "Mia"].entries()) {
      const userId = Number(await playAsNew());
      store.putSummary(userId, name, packToBuffer({ name, lastSeen: lastSeen[index] }));
      await signOut();
    }
    await playAsNew();
    expect(questions.at(-1)?.yes).toEqual([
      "Mia",
      expect.stringMatching(/^Max \(.*:36.*\)$/),
      expect.stringMatching(/^Max \(.*:35.*\)$/),
      HAVE_CODE,
    ]);
  });

  it("restarts an open page that wants a code after another tab has signed in a player with one", async () => {
    const restart = vi.spyOn(host, "restart").mockReturnValue();
    onTestFinished(() => restart.mockRestore());
    const firstTab = startApp();
    const [, { userId }] = await firstTab.call("loginHwGuest");
    signUp(38);
    await signInElsewhere({ code: accounts.replaceCode(38) });
    const [, { code }] = await firstTab.call("bindAccount", "google");
    expect([code, restart.mock.calls.length, questions], "no error").toEqual([2, 1, []]);
    expect(accounts.hasCode(Number(userId))).toBe(false);
    expect((await startApp().call("loginHwGuest"))[1].userId).toBe(38);
  });

  it("opens the player of a sign-in code instead, and asks again if there is none", async () => {
    const first = await playAsNew();
    await signOut();
    signUp(34);
    agrees = 2;
    typedTexts = [undefined, "wrong", accounts.replaceCode(34)];
    expect((await startApp().call("loginHwGuest"))[1].userId).toBe(34);
    const list = { yes: [`Player ${first}`, HAVE_CODE] };
    const code = { yes: "Sign in", no: "Back" };
    expect(questions).toMatchObject([list, code, list, code, code]);
  });

  it("keeps both players if two tabs sign in at the same time", async () => {
    const ids = [180, 181];
    const signIn = (userId: number) =>
      signInElsewhere({ userId: `${userId}`, password: signUp(userId).token });
    await Promise.all(ids.map(signIn));
    await signOut();
    await startApp().call("loginHwGuest");
    expect(questions[0].yes).toEqual(["Player 181", "Player 180", HAVE_CODE]);
  });

  it("has room for a computer room's classes, and forgets those first who have hardly played", async () => {
    const ids = Array.from({ length: 102 }, (_, index) => 1040 + index);
    const newPlayers = [1045, 1141];
    for (const id of ids) {
      const { token: password } = signUp(id, newPlayers.includes(id) ? 220101011 : undefined);
      await signInElsewhere({ userId: `${id}`, password });
    }
    await signOut();
    await startApp().call("loginHwGuest");
    const remembered = ids.filter((id) => id !== 1045 && id !== 1040).reverse();
    expect(questions[0].yes).toEqual([...remembered.map((id) => `Player ${id}`), HAVE_CODE]);
  });
});

describe("a sign-in code", () => {
  const LINKED = ["onBindResult", { code: 0, msg: "" }];

  /** Links the player who is signed in, and returns the code that the app shows. */
  async function link({ call }: ReturnType<typeof startApp>) {
    expect(await call("bindAccount", "google")).toEqual(LINKED);
    return getShownCode();
  }

  const getShownCode = () => `${questions.at(-1)?.code}`.replace(address, "").slice(1);

  it("opens the player on another device, which then stays signed in", async () => {
    const device = startApp();
    const [, guest] = await device.call("loginHwGuest");
    const code = await link(device);
    expect(code).toMatch(/^([2-9CDFGHJKMNP-Y]{5}-){2}[2-9CDFGHJKMNP-Y]{5}$/);
    const player = { userId: guest.userId, snsId: String(guest.userId), loginChannelTypeS: "fb" };

    changeBrowser();
    questions = [];
    typedTexts = ["wrong", ` ${address}#${code.toLowerCase().replaceAll("-", " ")}`];
    const [callback, result] = await startApp().call("loginHwFacebook");
    expect([callback, result]).toMatchObject(["onLoginResult", player]);
    expect(questions).toMatchObject([
      { yes: [HAVE_CODE], no: "New player" },
      { text: expect.stringMatching(/^Enter/), code: "" },
      { text: expect.stringMatching(/not valid/), code: "wrong" },
    ]);
    expect((await startApp().call("loginByToken", String(result.token)))[1]).toMatchObject(player);
    expect(questions).toHaveLength(3);
  });

  it("opens the player of a link, but asks first", async () => {
    signUp(26);
    const code = accounts.replaceCode(26);
    const replaceState = vi.fn(() => vi.stubGlobal("location", undefined));
    vi.stubGlobal("history", { replaceState });
    const open = async (hash = `#${code}`) => {
      vi.stubGlobal("location", { href: `${address}${hash}`, pathname: "/", search: "" });
      return (await startApp().call("loginHwGuest"))[1].userId;
    };
    agrees = false;
    expect([25, 26]).not.toContain(await open());
    expect(questions).toMatchObject([{ text: "This link opens the player Player 26. Is that you?" }]);
    expect(replaceState).toHaveBeenCalledExactlyOnceWith(undefined, "", "/");

    changeBrowser();
    questions = [];
    cookies = { guest: `25.${signUp(25).token}` };
    expect(await open()).toBe(25);
    expect(questions).toMatchObject([
      { text: "This link opens the player Player 26. Is that you?", no: "Back" },
    ]);
    agrees = true;
    expect(await open()).toBe(26);
    await signOut();
    expect(
      (await startApp().call("loginHwGuest"))[1].userId,
      "a player without a code stays beside the new one",
    ).toBe(25);

    changeBrowser();
    cookies = { guest: `25.${accounts.loginByCode(accounts.createCode(25).signInCode)?.token}` };
    agrees = false;
    expect(await open()).toBe(25);
    expect(questions.at(-1)?.text).toMatch(/^Sign out Player 25, and open Player 26/);
    agrees = true;
    await vault.set("host_account_google", JSON.stringify({ userId: 25, password: "s3cret" }));
    expect(await open()).toBe(26);
    expect(vault.get("host_account_google"), "only the code opens the other player again").toBeUndefined();

    changeBrowser();
    typedTexts = [code];
    expect(await open("#"), "the code is typed in the game, so that the browser doesn't store it").toBe(26);
    expect(questions.at(-1)?.text).toMatch(/^Enter/);
  });

  it("changes nothing if the response with the code is lost", async () => {
    const { app, call } = startApp();
    const [, { userId, token }] = await call("loginHwGuest");
    const { send } = net;
    const sendSpy = vi.spyOn(net, "send").mockImplementation(async (...request) => {
      const oldCookies = { ...cookies };
      await send(...request);
      cookies = oldCookies;
      throw new Error("cut");
    });
    expect((await call("bindAccount", "google"))[1].code).toBe(1);
    app.call("", "logoutAccount");
    await host.unfinishedWork;
    expect(questions).toMatchObject([{ text: expect.stringMatching(/still signed in/) }]);
    sendSpy.mockRestore();
    expect((await startApp().call("loginByToken", `${token}`))[1].userId).toBe(userId);
  });

  it("counts from the moment it is on the screen, because the player may write it down and close the page", async () => {
    const { send: sendRequest } = net;
    let isLost = true;
    const send = vi.spyOn(net, "send").mockImplementation((...request) => {
      if (!isLost || !`${request[1]?.body}`.includes("&code=")) return sendRequest(...request);
      isLost = false;
      return Promise.reject(new Error("the connection was lost"));
    });
    const app = new MockApp(({ code }) => (code ? new Promise(() => {}) : Promise.resolve(1)));
    app.call("", "initSDK", JSON.stringify({ loginUrl: address }));
    app.call("", "loginHwGuest");
    await vi.waitUntil(() => {
      scheduler.step(1);
      return responses.length > 0;
    });
    app.call("", "bindAccount", "google");
    await vi.waitUntil(() => {
      scheduler.step(1);
      return accounts.hasCode(Number(responses[0][1].userId));
    });
    expect(isLost).toBe(false);
    // Let the app finish, so that it doesn't disturb the next test.
    await Promise.allSettled(send.mock.results.map(({ value }) => value));
    scheduler.step(1);
    send.mockRestore();
  });

  it("ends with the next one, which also ends all other logins of the player", async () => {
    const device = startApp();
    const addresses = vi.spyOn(net, "send");
    const [, guest] = await device.call("loginHwGuest");
    const userId = Number(guest.userId);
    const codes = [await link(device)];
    const stolen = { ...cookies };
    const { authorCode = "" } = accounts.loginByCode(codes[0]) ?? {};
    const { createCode } = accounts;
    vi.spyOn(accounts, "createCode").mockImplementationOnce((...player) => {
      const account = createCode.apply(accounts, player);
      // Another tab creates the next code while this one is on the screen.
      codes.push(createCode.call(accounts, userId).signInCode);
      return account;
    });
    expect((await device.call("bindAccount", "google"))[1].code).toBe(1);
    codes.push(await link(device));
    expect(codes.map((code) => accounts.loginByCode(code)?.userId)).toEqual([undefined, undefined, userId]);
    expect((await startApp().call("loginByToken", `guest ${userId}`))[1].userId, "this browser").toBe(userId);
    expect([authorCode, `${guest.authorCode}`].map((each) => accounts.isAuthor(userId, each))).toEqual([
      false,
      false,
    ]);

    changeBrowser();
    cookies = stolen;
    const restart = vi.spyOn(host, "restart").mockReturnValue();
    questions = [];
    device.app.call("", "loginByToken", `guest ${userId}`);
    await vi.waitFor(() => expect(restart).toHaveBeenCalledOnce());
    restart.mockRestore();
    expect(questions, "the new page asks, because the game only waits some seconds for a login").toEqual([]);
    agrees = false;
    const [, newPlayer] = await startApp().call("loginByToken", `guest ${userId}`);
    expect(questions.at(-1)).toMatchObject({ yes: [HAVE_CODE], no: "New player" });
    expect([userId, undefined]).not.toContain(newPlayer.userId);

    const stored = readFileSync(`${store.file}-wal`, "latin1") + readFileSync(store.file, "latin1");
    const seen = JSON.stringify([addresses.mock.calls.map(([address]) => address), stored]);
    addresses.mockRestore();
    for (const code of codes) expect(seen).not.toContain(code.slice(0, 5));
  });

  it("leaves the browser signed in that has created it, even if another device uses it first", () => {
    accounts.login(30, "s3cret");
    const older = accounts.loginByCode(accounts.replaceCode(30));
    const { signInCode, token } = accounts.createCode(30);
    accounts.loginByCode(signInCode);
    expect([token, `${older?.token}`].map((password) => accounts.login(30, password)?.userId)).toEqual([
      30,
      undefined,
    ]);
  });

  it("ends all older logins when it is first used", () => {
    const { token, authorCode } = signUp(31);
    const { signInCode } = accounts.createCode(31);
    const areValid = () => [
      accounts.login(31, "s3cret") !== undefined,
      accounts.login(31, token) !== undefined,
      accounts.isAuthor(31, authorCode),
    ];
    expect(areValid()).toEqual([true, true, true]);
    accounts.loginByCode(signInCode);
    expect(areValid()).toEqual([false, false, false]);
  });

  it("also ends the logins of a code that was never used, even if the clock was set back since", () => {
    accounts.login(28, "s3cret");
    const unused = accounts.createCode(28);
    const now = vi.spyOn(clock, "now").mockReturnValue(Date.now() - 3_600_000);
    accounts.replaceCode(28);
    now.mockRestore();
    expect([accounts.login(28, unused.token), accounts.isAuthor(28, unused.authorCode)]).toEqual([
      undefined,
      false,
    ]);
  });

  it("stays replaced if the host has gone back to an older server for a while", () => {
    const replacedCode = accounts.replaceCode(32);
    // The older server didn't remove the replaced code.
    store.put("codes", 32, Buffer.from("hash-of-the-next-code 1"));
    store.commit();
    expect(accounts.loginByCode(replacedCode)).toBeUndefined();
  });

  it("keeps logins valid that are newer than a restored copy of the players", () => {
    accounts.login(27, "s3cret");
    store.copyTo(join(folder, "older"));
    const { token = "" } = accounts.loginByCode(accounts.replaceCode(27)) ?? {};
    expect(accounts.login(27, "s3cret"), "the old password").toBeUndefined();
    expect(new Accounts(new Store(join(folder, "older"))).login(27, token)?.token).toBe(token);
  });

  it("is needed after signing out", async () => {
    const device = startApp();
    const [, { userId }] = await device.call("loginHwGuest");
    const code = await link(device);
    const token = await signOut();
    expect(questions.at(-1)).toMatchObject({
      title: "Sign out",
      text: expect.stringMatching(/^If this isn't your player, sign out/),
      yes: "Sign out",
    });
    expect(JSON.stringify(cookies)).not.toContain(`${userId}`);
    typedTexts = [code];
    expect((await startApp().call("loginByToken", token))[1].userId).toBe(userId);
    await signOut();
    agrees = false;
    for (const method of ["loginHwGuest", "loginHwGoogle"]) {
      questions = [];
      const [, nextPlayer] = await startApp().call(method);
      expect([userId, undefined], "the next person has no code").not.toContain(nextPlayer.userId);
      expect(questions).toMatchObject([
        { text: expect.stringMatching(/code\? Ask the host/), yes: [HAVE_CODE], no: "New player" },
      ]);
      await signOut();
    }
  });

  it("isn't needed if the player goes back instead of signing out", async () => {
    const device = startApp();
    const [, { userId }] = await device.call("loginHwGuest");
    await link(device);
    agrees = false;
    // While this is stored, the game asks how to sign in.
    const leftAccountKey = "changeAccount_hwGoogle_flag";
    await vault.set(leftAccountKey, "{}");
    await signOut();
    expect(vault.get(leftAccountKey), "the game asks nothing when it restarts").toBeUndefined();
    expect((await startApp().call("loginHwGuest"))[1].userId).toBe(userId);
  });

  it("is replaced by the customer service, which also says how to reach the host", async () => {
    vi.stubEnv("CONTACT", "games@school.example");
    onTestFinished(() => void vi.unstubAllEnvs());
    const device = startApp();
    const [, guest] = await device.call("loginHwGuest");
    signUp(Number(guest.userId));
    agrees = false;
    device.app.call("", "ShowAIHelp", "");
    agrees = true;
    const oldCode = await link(device);
    device.app.call("", "ShowAIHelp", "");
    // A second tap creates no second code.
    const [, { authorCode }] = await device.call("ShowAIHelp", "");
    await vi.waitUntil(() => accounts.loginByCode(oldCode) === undefined);
    expect(accounts.isAuthor(Number(guest.userId), `${authorCode}`), "the game stays connected").toBe(true);
    const name = `${guest.userId}`;
    expect(questions).toMatchObject([
      { text: expect.stringMatching(/host/), code: "games@school.example" },
      { text: expect.stringContaining(name), yes: "New code" },
      { title: "Your sign-in code" },
      { text: expect.stringContaining(name), yes: "New code", code: "games@school.example" },
      { title: "Your sign-in code" },
    ]);
    expect([oldCode, getShownCode()].map((code) => accounts.loginByCode(code)?.userId)).toEqual([
      undefined,
      guest.userId,
    ]);
  });

  it("isn't created if the player isn't signed in, or the server doesn't respond", async () => {
    const { call } = startApp();
    const results = [await call("bindAccount", "google")];
    await call("loginHwGuest");
    const send = vi.spyOn(net, "send").mockRejectedValue(new Error("error"));
    results.push(await call("bindAccount", "google"));
    send.mockRestore();
    expect([results, questions]).toEqual([Array(2).fill(["onBindResult", { code: 1, msg: "" }]), []]);
  });

  it("is replaced by the host's tool while the game runs", async () => {
    accounts.login(24, "s3cret");
    const lostCode = accounts.replaceCode(24);
    store.putSummary(24, "Nana", packToBuffer({ name: "Nana" }));
    store.commit();
    const env = { ...process.env, DATA: folder };
    const running = promisify(execFile)("node", ["--import", "tsx", "tools/sign_in_code.ts"], { env });
    running.child.stdin?.end("nana\n");
    const { stdout } = await running;
    const [newCode] = /\S+$/.exec(stdout.trim()) ?? [];
    expect([lostCode, `${newCode}`].map((code) => accounts.loginByCode(code)?.userId)).toEqual([
      undefined,
      24,
    ]);
  }, 60_000);
});

it("requires the real-name check once, and then admits the player", async () => {
  const { app, call } = startApp();
  app.call("", "initSDK", JSON.stringify({ loginUrl: address, surveySwitch: 1 }));
  const isKnown = async (method: string) => {
    await call(method);
    return responses.find(([callback]) => callback === "onFreshSurveyInfo")?.[1].verified;
  };
  const methods = ["loginHwGuest", "setRealNameAuthentication", "loginHwGuest"];
  const verifiedStates: unknown[] = [];
  for (const method of methods) verifiedStates.push(await isKnown(method));
  expect(verifiedStates).toEqual([0, 1, 1]);
});

it("sells after the player's confirmation, and reports items that can't be delivered", async () => {
  const { call } = startApp();
  const [, { userId }] = await call("loginHwGuest");
  const buy = async () =>
    (await call("getPayReq", "gems_1", "4.99", "A bag of gems", "1", "", "roleId:5"))[1];
  expect(await buy()).toEqual({ errCode: 0, errStr: "" });
  expect(questions[0].text).toBe("A bag of gems for $4.99 (no real money)");
  const order = expect.stringMatching(/^\d+(-\d+){3}$/);
  expect(credit.mock.calls).toEqual([[{ userId, product: "gems_1", extraProduct: "", order }]]);
  credit.mockReturnValueOnce(false);
  expect(await buy()).toEqual({ errCode: 1, errStr: expect.stringMatching(/could not/) });
  agrees = false;
  expect(await buy()).toEqual({ errCode: 1, errStr: "" });
  expect(credit).toHaveBeenCalledTimes(2);
  core.I18N.setLang("en", "pt");
  await buy();
  expect(questions.at(-1)).toMatchObject({
    title: "Loja",
    text: "A bag of gems por $4.99 (sem dinheiro de verdade)",
  });
  core.I18N.setLang("en");
});

it("saves sign-ups and purchases to the disk before it confirms them, without blocking others", async () => {
  let finishFlush = () => {};
  const disk = new Promise<void>((resolve) => {
    finishFlush = resolve;
  });
  const flushToDisk = vi.spyOn(store, "flushToDisk").mockReturnValue(disk);
  const { authorCode } = accounts.login(7, "s3cret") ?? {};
  const post = (path: string, fields: Record<string, string>) =>
    fetch(`${address}open/v6/${path}`, { method: "POST", body: new URLSearchParams(fields) });
  const signIn = (userId: string) => post("user/LoginByUserIdPasswd", { userId, password: "s3cret" });
  const notifications: string[] = [];
  const waiting = [
    signIn("73").then(() => notifications.push("account")),
    post("pay/Purchase", { userId: "7", authorCode: `${authorCode}` }).then(() =>
      notifications.push("goods"),
    ),
  ];
  await vi.waitFor(() => expect(flushToDisk).toHaveBeenCalledTimes(2));
  expect([(await signIn("7")).status, notifications]).toEqual([200, []]);
  finishFlush();
  await Promise.all(waiting);
  flushToDisk.mockRestore();
});

it("refuses an order number that is longer than any store's", async () => {
  const { userId, authorCode } = accounts.login(7, "s3cret") ?? {};
  credit.mockClear();
  const pay = async (order: string) => {
    const body = new URLSearchParams({ userId: `${userId}`, authorCode: `${authorCode}`, order });
    return (await fetch(`${address}open/v6/pay/Purchase`, { method: "POST", body })).json();
  };
  expect([await pay("1-2"), await pay("1".repeat(1000))]).toEqual([{ ret: 0 }, { ret: 1 }]);
  expect(credit).toHaveBeenCalledTimes(1);
});

it("doesn't read a request that is longer than any order, and responds with an error", async () => {
  const errors = vi.spyOn(console, "error").mockImplementation(() => {});
  const body = "x=1&".repeat(25_000);
  expect((await fetch(`${address}open/v6/pay/Purchase`, { method: "POST", body })).status).toBe(500);
  errors.mockRestore();
});

it("handles other messages between purchases, however many arrive at once", async () => {
  const { userId, authorCode } = accounts.login(7, "s3cret") ?? {};
  const body = `userId=${userId}&authorCode=${authorCode}`;
  const purchase = `POST /open/v6/pay/Purchase HTTP/1.1\r\nHost: shop\r\nContent-Length: ${body.length}\r\n\r\n${body}`;
  let loopRounds = 0;
  const counting = setInterval(() => loopRounds++, 0);
  const order: number[] = [];
  credit.mockImplementation(() => {
    const end = performance.now() + 2;
    repeatWhile(() => performance.now() < end);
    return order.push(loopRounds) > 0;
  });
  const buyers = Array.from({ length: 20 }, () => connect(Number(new URL(address).port), "127.0.0.1"));
  for (const buyer of buyers) buyer.write(purchase);
  await vi.waitFor(() => expect(order).toHaveLength(20));
  expect(new Set(order).size).toBe(20);
  clearInterval(counting);
  for (const buyer of buyers) buyer.destroy();
  credit.mockImplementation(() => true);
});

it("doesn't make players wait for all purchases of another player", async () => {
  let finishFirst = (_isPaid: boolean) => {};
  const first = new Promise<boolean>((resolve) => {
    finishFirst = resolve;
  });
  credit.mockClear().mockReturnValueOnce(first as never);
  const isAuthor = vi.spyOn(accounts, "isAuthor");
  const buy = (id: number) => {
    const body = new URLSearchParams({
      userId: `${id}`,
      authorCode: `${accounts.login(id, "s3cret")?.authorCode}`,
    });
    return fetch(`${address}open/v6/pay/Purchase`, { method: "POST", body });
  };
  const greedy = Array.from({ length: 20 }, () => buy(7));
  await vi.waitFor(() => expect(isAuthor).toHaveBeenCalledTimes(20));
  const modest = buy(8);
  await vi.waitFor(() => expect(isAuthor).toHaveBeenCalledTimes(21));
  finishFirst(true);
  await Promise.all([...greedy, modest]);
  expect(credit.mock.calls.map(([{ userId }]) => userId).indexOf(8)).toBe(2);
  isAuthor.mockRestore();
});

it("repeats an order until it is confirmed, even after a reload, and sells nothing else before", async () => {
  const { call } = startApp();
  await call("loginHwGuest");
  credit.mockClear();
  const buy = async (app: typeof call) => (await app("getPayReq", "gems_1", "4.99", "Gems"))[1];
  const countOrderNumbers = () => new Set(credit.mock.calls.map(([{ order }]) => order)).size;
  // The server receives each order, but its responses are lost.
  const { send } = net;
  const sendSpy = vi.spyOn(net, "send").mockImplementation(async (...request) => {
    await send(...request);
    throw new Error("cut");
  });
  expect(await buy(call)).toEqual({ errCode: 1, errStr: expect.stringMatching(/does not answer/) });
  expect(await buy(call)).toEqual({ errCode: 1, errStr: expect.stringMatching(/still on its way/) });
  expect([questions.length, countOrderNumbers()]).toEqual([1, 1]);

  // The page is closed during the next attempt to send the order.
  sendSpy.mockClear().mockReturnValue(new Promise(() => {}));
  await vi.waitUntil(() => {
    scheduler.step(1);
    return sendSpy.mock.calls.length > 0;
  });
  sendSpy.mockRestore();
  const { call: reloaded } = startApp();
  await reloaded("loginHwGuest");
  // The store shows no message, because the game server notifies the player of the items.
  const paid = { errCode: 0, errStr: "" };
  expect((await reloaded("queryAllProductDetail"))[1]).toEqual(paid);
  expect(countOrderNumbers()).toBe(1);
  expect([await buy(reloaded), countOrderNumbers()]).toEqual([paid, 2]);

  vi.spyOn(net, "send").mockRejectedValueOnce(new Error("cut"));
  expect(await buy(reloaded)).toEqual(paid);
  // The notification may have been sent over a dead connection, so the order is sent a few more times.
  credit.mockClear();
  hasReceivedAll.mockResolvedValueOnce(false).mockResolvedValueOnce(false);
  expect(await buy(reloaded)).toEqual(paid);
  expect([credit.mock.calls.length, countOrderNumbers()]).toEqual([3, 1]);
});

it("keeps a pending order, even if another tab gets the response to an earlier one", async () => {
  const first = startApp();
  const second = startApp();
  const next = startApp();
  for (const { call } of [first, second, next]) await call("loginHwGuest");
  const send = vi.spyOn(net, "send");
  /** Starts a purchase. Returns a function that delivers the response. */
  const buy = async ({ app }: typeof first) => {
    let deliverResponse = (_answer: HttpResponse) => {};
    send.mockClear().mockReturnValueOnce(new Promise((resolve) => (deliverResponse = resolve)));
    app.call("", "getPayReq", "gems_1", "4.99", "Gems");
    await vi.waitFor(() => expect(send).toHaveBeenCalledOnce());
    return () => deliverResponse({ status: 200, statusText: "", text: '{"ret":0}' });
  };
  const deliverFirstResponse = await buy(first);
  // The player opens the game in another tab, which completes the order. Then they buy again there.
  await second.call("queryAllProductDetail");
  await buy(second);
  deliverFirstResponse();
  await vi.waitFor(() => {
    scheduler.step(1);
    expect(responses).toHaveLength(2);
  });
  expect((await next.call("queryAllProductDetail"))[1].errCode).toBe(0);
  send.mockRestore();
});

it("rewards an ad only if it was watched to the end", async () => {
  const { app, call } = startApp();
  expect(await call("showAD", "show")).toEqual(["onRewardCallback", { code: "0" }]);
  agrees = false;
  expect(await call("showAD", "show")).toEqual(["onRewardCallback", { code: "1" }]);
  agrees = true;
  expect((await call("shareNative", "{}"))[0]).toBe("onShareCallback");
  app.call("", "nativeLog", "a line", "debug");
});

it("returns the operators' settings in three steps, and accepts every report", async () => {
  const read = async (query: string) => JSON.parse((await get(`api/storage5/conf/get/ver?${query}`)).val);
  const version = (await read("key=route&ver=v.route")).default.default;
  const settings = await read(`key=route&ver=${version}`);
  expect(settings).toMatchObject({ buglyLogVer: expect.any(Number), useTimeZone: 0 });
  expect(await read("key=client&ver=v3.2.90")).toEqual({});
  expect(await get("api/ip")).toMatchObject({ ip: "127.0.0.1" });
  for (const path of ["api/bilog5/ga", "api/bilog5/text/error", "robot/send?access_token=1"]) {
    expect((await fetch(address + path, { method: "POST", body: "text" })).status).toBe(200);
    const { headers } = await fetch(address + path, { method: "OPTIONS" });
    expect(headers.get("access-control-allow-headers")).toBe("content-type");
  }
});
