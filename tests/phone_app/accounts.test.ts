import { readFileSync, statSync } from "node:fs";
import { dirname } from "node:path";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { clock } from "#engine/clock";
import { net } from "#engine/net";
import { vault } from "#engine/storage";
import { Accounts } from "#phone_app/accounts";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { Accounts as ServerAccounts } from "#server/accounts";
import { SignUpLimit } from "#server/sign_ups";
import { Store } from "#server/store";
import { accounts, address, signUp, store } from "../support/account_service";
import { HAVE_CODE, PlayerBrowser } from "../support/player_browser";

let browser: PlayerBrowser;
beforeEach(() => {
  browser = new PlayerBrowser();
});

it("keeps a guest's account, even after a restart of the server", async () => {
  const send = vi.spyOn(net, "send");
  const guest = await browser.openPage().signIn();
  expect(send.mock.calls[0][0], "the address must not contain the password").toBe(
    `${address}open/v6/user/LoginByUserIdPasswd`,
  );
  send.mockRestore();
  expect(guest).toMatchObject({
    loginChannelTypeS: "device",
    snsId: "",
    tcpsrv: { ip: "127.0.0.1", wsport: Number(new URL(address).port) },
  });
  expect((await browser.openPage().signIn(guest.token)).userId).toBe(guest.userId);
  const restarted = new ServerAccounts(new Store(dirname(store.file)));
  expect(restarted.isAuthor(guest.userId, guest.authorCode)).toBe(true);
});

it("remembers the player by a cookie that only the server can read, and nowhere else", async () => {
  const setCookies = vi.spyOn(Headers.prototype, "getSetCookie");
  const guest = await browser.openPage().signIn();
  const [firstCookies, ...laterCookies] = setCookies.mock.results.map(({ value }) => value);
  setCookies.mockRestore();
  const pattern = /^gloops-\w{8}=[\w-]{22}; Max-Age=34560000; Path=\/open\/.*; HttpOnly; SameSite=Strict$/;
  expect(firstCookies).toEqual([expect.stringMatching(pattern)]);
  const [[name, value]] = Object.entries(browser.cookies);
  const [secret] = value.split(".");
  expect(firstCookies[0], "two tabs that open at the same time share the secret").toContain(`=${secret};`);
  expect(laterCookies.flat()).toEqual([expect.stringContaining(`=${secret}.`)]);
  const stored = readFileSync(`${store.file}-wal`, "latin1") + readFileSync(store.file, "latin1");
  expect([guest.token, guest.jwttoken, vault.get("host_account_guest"), stored].join()).not.toContain(secret);
  // A page that has lost everything asks for a new player, or names one from another database.
  expect((await browser.openPage().signIn()).userId).toBe(guest.userId);
  expect((await browser.openPage().signIn("guest 999")).userId).toBe(guest.userId);
  expect(browser.questions).toEqual([]);
  browser.cookies[name] = "guessed";
  browser.answer = false;
  expect((await browser.openPage().signIn()).userId).not.toBe(guest.userId);
  expect(statSync(store.file).mode & 0o077, "only the owner may read the key").toBe(0);
});

it("creates one guest for two pages that log in at the same time", async () => {
  let last: Promise<unknown> = Promise.resolve();
  const request = (_name: string, work: () => Promise<unknown>) => {
    last = last.then(work);
    return last;
  };
  vi.stubGlobal("navigator", { locks: { request } });
  const pages = [1, 2].map(() => new Accounts(async () => undefined));
  for (const page of pages) page.baseAddress = address;
  const [firstAccount, secondAccount] = await Promise.all(pages.map((page) => page.login("guest")));
  expect(firstAccount.userId).toBe(secondAccount.userId);
});

it("doesn't open a player again who has signed out while the game was at another port", async () => {
  const guest = await browser.openPage().signIn();
  signUp(guest.userId);
  // The page has stored this token at the first port. Signing out at another one doesn't remove it.
  await vault.set("android_storage_token", guest.token);
  onTestFinished(() => vault.set("android_storage_token", ""));
  await browser.signOut();
  signUp(39);
  await browser.signInElsewhere({ userId: "39", password: "s3cret" });
  expect((await browser.openPage().signIn(guest.token)).userId).toBe(39);
  await browser.signOut();
  expect(browser.questions).toEqual([]);
  await browser.openPage().signIn(guest.token);
  expect(browser.questions).toMatchObject([{ text: "Who is playing?" }]);
});

it("keeps the player of an open page that reconnects after another tab has signed in somebody else", async () => {
  const { signIn } = browser.openPage();
  const guest = await signIn();
  await vault.set("android_storage_token", guest.token);
  onTestFinished(() => vault.set("android_storage_token", ""));
  accounts.login(40, "s3cret");
  await browser.signInElsewhere({ userId: "40", password: "s3cret" });
  expect((await signIn(guest.token)).userId).toBe(guest.userId);
});

it("keeps the player of each tab when it reloads, but not after signing out", async () => {
  const [firstTab, secondTab] = [new Map<string, string>(), new Map<string, string>()];
  const first = await browser.openPage(firstTab).signIn();
  signUp(first.userId);
  const { signIn, signOut } = browser.openPage(secondTab);
  expect((await signIn()).userId, "a new tab opens the browser's player").toBe(first.userId);
  await signOut();
  browser.answer = false;
  const second = await browser.openPage(secondTab).signIn();
  expect(browser.questions).toMatchObject([{ text: "Who is playing?" }]);
  // All tabs share the token that the game has stored last.
  await vault.set("android_storage_token", second.token);
  onTestFinished(() => vault.set("android_storage_token", ""));
  expect((await browser.openPage(firstTab).signIn(second.token)).userId).toBe(first.userId);
  expect((await browser.openPage(secondTab).signIn(second.token)).userId).toBe(second.userId);
  // Once the first player has a sign-in code, their tab needs it. Until it is entered, nobody else's player opens.
  signUp(second.userId);
  browser.questions = [];
  browser.answer = HAVE_CODE;
  browser.typedTexts = [undefined, accounts.replaceCode(first.userId)];
  expect((await browser.openPage(firstTab).signIn()).userId).toBe(first.userId);
  const [list, code] = [{ text: "Who is playing?" }, { yes: "Sign in", no: "Back" }];
  expect(browser.questions).toMatchObject([list, code, list, code]);
});

it("lets guests reload and leave their tab without signing out another tab's player with a code", async () => {
  const guestTab = new Map<string, string>();
  const { userId } = await browser.openPage(guestTab).signIn();
  signUp(userId);
  signUp(60);
  await browser.signInElsewhere({ code: accounts.replaceCode(60) });
  const { signIn, signOut } = browser.openPage(guestTab);
  expect((await signIn()).userId).toBe(userId);
  await signOut();
  expect((await browser.openPage().signIn()).userId).toBe(60);
  expect(browser.questions).toEqual([]);
  for (const id of [userId, 60]) {
    browser.answer = `Player ${id}`;
    browser.questions = [];
    expect((await browser.openPage(new Map(guestTab)).signIn()).userId).toBe(id);
    expect(browser.questions).toMatchObject([{ yes: ["Player 60", `Player ${userId}`, HAVE_CODE] }]);
  }
});

it("renews the cookie of a guest who only plays beside another tab's player with a code", async () => {
  const guestTab = new Map<string, string>();
  await browser.openPage(guestTab).signIn();
  signUp(61);
  await browser.signInElsewhere({ code: accounts.replaceCode(61) });
  vi.spyOn(clock, "now").mockReturnValue(clock.now() + 2 * TIME_ONE_DAY_MSEC);
  const setCookies = vi.spyOn(Headers.prototype, "getSetCookie");
  await browser.openPage(guestTab).signIn();
  expect(setCookies.mock.results.flatMap(({ value }) => value)).toHaveLength(1);
  vi.restoreAllMocks();
});

it("keeps the player if a proxy responds in place of the server", async () => {
  const send = vi.spyOn(net, "send").mockResolvedValueOnce({ status: 502, statusText: "", text: "{}" });
  expect(await browser.openPage().signIn("guest 5")).toEqual({});
  expect(browser.questions).toEqual([]);
  send.mockRestore();
});

it("repeats a sign-up that has to wait, without asking the player", async () => {
  const take = vi.spyOn(SignUpLimit.prototype, "take").mockReturnValueOnce(false).mockReturnValueOnce(false);
  const guest = await browser.openPage().signIn();
  expect(take.mock.calls.map(([, userId]) => userId)).toEqual(Array(3).fill(`${guest.userId}`));
  take.mockRestore();
});

it("takes over accounts that older versions have stored, and removes them once there is a cookie", async () => {
  for (const userId of [20, 21]) accounts.login(userId, "s3cret");
  const storeAccount = (kind: string, userId: number) =>
    vault.set(`host_account_${kind}`, JSON.stringify({ userId, password: "s3cret", token: `t${userId}` }));
  await storeAccount("guest", 20);
  await storeAccount("google", 21);
  const found: unknown[] = [];
  for (const token of ["t21", "google 21", undefined, "guest 20"]) {
    const { userId } = await browser.openPage().signIn(token);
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
  expect(browser.questions).toEqual([]);
  // Without https, older versions have only stored cookies.
  const [guest, google] = [28, 29].map((id) => `${id}.${signUp(id).token}`);
  browser = new PlayerBrowser({ guest, google });
  expect((await browser.openPage().signIn()).userId).toBe(28);
  await browser.signOut();
  browser.answer = "Player 29";
  expect((await browser.openPage().signIn()).userId).toBe(29);
  expect(browser.questions).toMatchObject([{ yes: ["Player 29", "Player 28", HAVE_CODE] }]);
});

it("asks only once for the player of a stored account that has ended", async () => {
  accounts.login(33, "s3cret");
  accounts.replaceCode(33);
  await vault.set("host_account_guest", JSON.stringify({ userId: 33, password: "s3cret" }));
  browser.answer = false;
  for (let visit = 0; visit < 2; visit++) await browser.openPage().signIn();
  expect(browser.questions).toMatchObject([
    { text: expect.stringMatching(/enter your sign-in code/), yes: [HAVE_CODE], no: "New player" },
  ]);
});

it("stores the account if the browser refuses the cookie, as within another site's page", async () => {
  vi.spyOn(Headers.prototype, "getSetCookie").mockReturnValue([]);
  onTestFinished(() => void vi.restoreAllMocks());
  const firstPage = browser.openPage();
  const { userId, token } = await firstPage.signIn();
  await vi.waitFor(() => expect(vault.get("host_account_guest")).toBeDefined());
  expect(browser.questions, "no warning that the player will be lost").toEqual([]);
  await firstPage.signOut();
  expect(vault.get("host_account_guest"), "nothing else opens the player again").toBeDefined();
  await vault.set("android_storage_token", token);
  onTestFinished(() => vault.set("android_storage_token", ""));
  const { call, signIn, signOut } = browser.openPage();
  for (let visit = 0; visit < 2; visit++) {
    expect((await signIn(token)).userId).toBe(userId);
    await call("bindAccount", "google");
  }
  await signOut();
  expect(vault.get("host_account_guest"), "only the code opens the player again").toBeUndefined();
});

it("says if the browser keeps no player, who can then still get a sign-in code", async () => {
  vi.spyOn(Headers.prototype, "getSetCookie").mockReturnValue([]);
  onTestFinished(() => void vi.restoreAllMocks());
  // Without https, the page can't encrypt an account, so it doesn't store one.
  vi.stubGlobal("crypto", { getRandomValues: crypto.getRandomValues.bind(crypto) });
  const { call, signIn } = browser.openPage();
  const { userId, token } = await signIn();
  expect((await signIn(`${token}`)).userId, "after a lost connection").toBe(userId);
  expect(browser.questions).toMatchObject([{ text: expect.stringMatching(/can't keep your player here/) }]);
  expect((await call("bindAccount", "google"))[1].code).toBe(0);
  const [, code] = `${browser.questions.at(-1)?.code}`.split("#");
  expect(accounts.loginByCode(code)?.userId).toBe(userId);
});

it("still gives guests a sign-in code after the browser's cookies were cleared while the page was open", async () => {
  const { call, signIn } = browser.openPage();
  const { userId } = await signIn();
  for (const name in browser.cookies) delete browser.cookies[name];
  expect((await call("bindAccount", "google"))[1].code).toBe(0);
  expect(accounts.hasCode(userId)).toBe(true);
  expect((await browser.openPage().signIn()).userId).toBe(userId);
});

it("doesn't replace an account that can't be read at the moment", async () => {
  const stored: Record<string, string> = { host_account_google: "sealed:AAAA" };
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, text: string) => Object.assign(stored, { [key]: text }),
    removeItem: (key: string) => delete stored[key],
  });
  const { call, signIn } = browser.openPage();
  expect((await call("loginHwGoogle"))[1]).toEqual({ unreadable: true });
  // The token can't be read at the moment either.
  expect(await signIn("")).toEqual({ unreadable: true });
  expect(stored).toEqual({ host_account_google: "sealed:AAAA" });
});
