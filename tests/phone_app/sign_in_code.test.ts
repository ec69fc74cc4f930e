/*
 * Follows a sign-in code from its creation to its replacement, with `PlayerBrowser` as the browser
 * and the real account logic behind it. A page signs in, `link` asks for a code and reads it from
 * the dialog, and then another page or browser types the code or opens it as a link. The tests
 * compare the questions that the player saw, the cookies and the player who ends up signed in.
 * Several of them replace `net.send` to lose a request or a response at a chosen moment. The
 * shared rule is that only the latest code works, and that a player with a code isn't opened again
 * without a login or that code.
 */
import { readFileSync } from "node:fs";
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { host } from "#engine/host";
import { net } from "#engine/net";
import { scheduler } from "#engine/scheduler";
import { vault } from "#engine/storage";
import { MockApp } from "#phone_app/mock_app";
import { accounts, address, signUp, store } from "../support/account_service";
import { HAVE_CODE, type Page, PlayerBrowser } from "../support/player_browser";

describe("a sign-in code", () => {
  let browser: PlayerBrowser;
  beforeEach(() => {
    browser = new PlayerBrowser();
  });

  /** Links the player who is signed in, and returns the code that the app shows. */
  async function link({ call }: Page) {
    expect(await call("bindAccount", "google")).toEqual(["onBindResult", { code: 0, msg: "" }]);
    return getShownCode();
  }

  // The dialog shows the address, a # and the code, so removing the address and one more character
  // leaves the code. If there was no such dialog, the result is the useless text "ndefined" and
  // not an error, so a test fails at its next comparison.
  const getShownCode = () => `${browser.questions.at(-1)?.code}`.replace(address, "").slice(1);

  it("opens the player on another device, which then stays signed in", async () => {
    const page = browser.openPage();
    const { userId } = await page.signIn();
    const code = await link(page);
    // Three groups of five characters. The digits 0 and 1 and the letters A, B, E, I, L, O and Z
    // never occur.
    expect(code).toMatch(/^([2-9CDFGHJKMNP-Y]{5}-){2}[2-9CDFGHJKMNP-Y]{5}$/);
    const player = { userId, snsId: String(userId), loginChannelTypeS: "fb" };

    const other = new PlayerBrowser();
    // The second text is the code as a player might type it: CDFGH-JKMNP-23456 becomes "cdfgh
    // jkmnp 23456", after a space and the address. All of this must be accepted.
    other.typedTexts = ["wrong", ` ${address}#${code.toLowerCase().replaceAll("-", " ")}`];
    const [callback, login] = await other.openPage().call("loginHwFacebook");
    expect([callback, login]).toMatchObject(["onLoginResult", player]);
    // After a wrong code, the dialog opens again with the typed text in it, so that the player can
    // correct it.
    expect(other.questions).toMatchObject([
      { yes: [HAVE_CODE], no: "New player" },
      { text: expect.stringMatching(/^Enter/), code: "" },
      { text: expect.stringMatching(/not valid/), code: "wrong" },
    ]);
    expect(await other.openPage().signIn(String(login.token))).toMatchObject(player);
    // Still the three questions from before, so the second page has signed in without asking
    // anything.
    expect(other.questions).toHaveLength(3);
  });

  it("opens the player of a link, but asks first", async () => {
    signUp(26);
    const code = accounts.replaceCode(26);
    // Takes `location` away as soon as the app has cleaned the address, so the app can't depend on
    // reading the code there a second time.
    const replaceState = vi.fn(() => vi.stubGlobal("location", undefined));
    vi.stubGlobal("history", { replaceState });
    const open = async (hash = `#${code}`, tab?: Map<string, string>) => {
      vi.stubGlobal("location", { href: `${address}${hash}`, pathname: "/", search: "" });
      return (await browser.openPage(tab).signIn()).userId;
    };
    browser.answer = false;
    // Answering no must open neither known player. The code leaves the address all the same, as
    // the check of `replaceState` shows.
    expect([25, 26]).not.toContain(await open());
    expect(browser.questions).toMatchObject([{ text: "This link opens the player Player 26. Is that you?" }]);
    expect(replaceState).toHaveBeenCalledExactlyOnceWith(undefined, "", "/");

    // This browser already knows player 25, who has no code. Saying no keeps that player, so the
    // button says "Back".
    browser = new PlayerBrowser({ guest: `25.${signUp(25).token}` });
    browser.answer = false;
    expect(await open()).toBe(25);
    expect(browser.questions).toMatchObject([
      { text: "This link opens the player Player 26. Is that you?", no: "Back" },
    ]);
    browser.answer = true;
    expect(await open()).toBe(26);
    await browser.signOut();
    expect(
      (await browser.openPage().signIn()).userId,
      "a player without a code stays beside the new one",
    ).toBe(25);

    // Now player 25 has a code and is signed in with it. Opening player 26 therefore signs 25 out,
    // and the question has to say so.
    const { token } = accounts.loginByCode(accounts.createCode(25).signInCode) ?? {};
    browser = new PlayerBrowser({ guest: `25.${token}` });
    browser.answer = false;
    expect(await open()).toBe(25);
    expect(browser.questions.at(-1)?.text).toMatch(/^Sign out Player 25, and open Player 26/);
    browser.answer = true;
    // A stored login of player 25. If it outlived the change of players, the next Google login
    // could open 25 again without the code.
    await vault.set("host_account_google", JSON.stringify({ userId: 25, password: "s3cret" }));
    expect(await open()).toBe(26);
    expect(vault.get("host_account_google"), "only the code opens the other player again").toBeUndefined();

    browser = new PlayerBrowser();
    browser.answer = false;
    const tab = new Map<string, string>();
    const { userId } = await browser.openPage(tab).signIn();
    // Another tab of the same browser signs in player 27. The first tab keeps its own player in
    // `tab`, and a no to the link must return to that one.
    await browser.signInElsewhere({ userId: "27", password: signUp(27).token });
    expect(await open(undefined, tab), "the tab's player stays, beside another tab's player").toBe(userId);

    browser = new PlayerBrowser();
    browser.typedTexts = [code];
    expect(await open("#"), "the code is typed in the game, so that the browser doesn't store it").toBe(26);
    expect(browser.questions.at(-1)?.text).toMatch(/^Enter/);
  });

  it("changes nothing if the response with the code is lost", async () => {
    const tab = new Map<string, string>();
    const { call, signIn, signOut } = browser.openPage(tab);
    const { userId, token } = await signIn();
    const { send } = net;
    // Lets the server handle each request, then puts the old cookies back and throws. The server
    // has made its change, but the browser knows nothing of it.
    const sendSpy = vi.spyOn(net, "send").mockImplementation(async (...request) => {
      const oldCookies = { ...browser.cookies };
      await send(...request);
      Object.assign(browser.cookies, oldCookies);
      throw new Error("cut");
    });
    expect((await call("bindAccount", "google"))[1].code).toBe(1);
    // The connection is still cut here, so signing out can't succeed either and must tell the
    // player so.
    await signOut();
    expect(browser.questions).toMatchObject([{ text: expect.stringMatching(/still signed in/) }]);
    sendSpy.mockRestore();
    expect((await browser.openPage(tab).signIn()).userId, "the game has removed its token").toBe(userId);
    expect((await browser.openPage().signIn(token)).userId).toBe(userId);
  });

  it("counts from the moment it is on the screen, because the player may write it down and close the page", async () => {
    const { send: sendRequest } = net;
    let hasLostRequest = false;
    const send = vi.spyOn(net, "send").mockImplementation((...request) => {
      // Loses just the first request that contains a code. Everything else goes through, so the
      // test can only pass if the app sends that request again.
      if (hasLostRequest || !`${request[1]?.body}`.includes("&code=")) return sendRequest(...request);
      hasLostRequest = true;
      return Promise.reject(new Error("the connection was lost"));
    });
    // The player reads the code, and never closes the dialog.
    const app = new MockApp(({ code }) => (code ? new Promise(() => {}) : Promise.resolve(1)));
    app.call("", "initSDK", JSON.stringify({ loginUrl: address }));
    app.call("", "loginHwGuest");
    // Nothing else moves the game's time here, so the condition steps the scheduler itself each
    // time it is checked.
    await vi.waitUntil(() => {
      scheduler.step(1);
      return browser.responses.length > 0;
    });
    app.call("", "bindAccount", "google");
    await vi.waitUntil(() => {
      scheduler.step(1);
      // The dialog is still open at this point, so the code must become valid without the player
      // closing it.
      return accounts.hasCode(Number(browser.responses[0][1].userId));
    });
    expect(hasLostRequest).toBe(true);
    // Let the app finish, so that it doesn't disturb the next test.
    await Promise.allSettled(send.mock.results.map(({ value }) => value));
    scheduler.step(1);
    send.mockRestore();
  });

  it("ends with the next one, which also ends all other logins of the player", async () => {
    const page = browser.openPage();
    const addresses = vi.spyOn(net, "send");
    const { userId, authorCode: firstAuthorCode } = await page.signIn();
    const codes = [await link(page)];
    // A copy of the cookies from before the next code, used below to return as a browser whose
    // login has ended.
    const stolenCookies = { ...browser.cookies };
    const { authorCode = "" } = accounts.loginByCode(codes[0]) ?? {};
    const { createCode } = accounts;
    // Replaces one call only. The page's code is created first and then overtaken by the other
    // tab's, so the page's attempt must fail with 1, and `codes` gets the newer one.
    vi.spyOn(accounts, "createCode").mockImplementationOnce((...player) => {
      const account = createCode.apply(accounts, player);
      // Another tab creates the next code while this one is on the screen.
      codes.push(createCode.call(accounts, userId).signInCode);
      return account;
    });
    expect((await page.call("bindAccount", "google"))[1].code).toBe(1);
    codes.push(await link(page));
    // The first code was replaced, the second was overtaken by the third, and only the third still
    // opens the player.
    expect(codes.map((code) => accounts.loginByCode(code)?.userId)).toEqual([undefined, undefined, userId]);
    const token = `guest ${userId}`;
    expect((await browser.openPage().signIn(token)).userId, "this browser").toBe(userId);
    // One author code comes from the first sign-in, the other from a login with the first code.
    // Neither may outlive the newer codes.
    expect([authorCode, firstAuthorCode].map((each) => accounts.isAuthor(userId, each))).toEqual([
      false,
      false,
    ]);

    Object.assign(browser.cookies, stolenCookies);
    const restart = vi.spyOn(host, "restart").mockReturnValue();
    browser.questions = [];
    // Doesn't wait for a response, because with the old cookies the page restarts instead of
    // answering.
    page.app.call("", "loginByToken", token);
    await vi.waitFor(() => expect(restart).toHaveBeenCalledOnce());
    restart.mockRestore();
    expect(
      browser.questions,
      "the new page asks, because the game only waits some seconds for a login",
    ).toEqual([]);
    browser.answer = false;
    const newPlayer = await browser.openPage().signIn(token);
    expect(browser.questions.at(-1)).toMatchObject({ yes: [HAVE_CODE], no: "New player" });
    expect([userId, undefined]).not.toContain(newPlayer.userId);

    // Recent changes may still be only in the write-ahead log beside the database, so both files
    // are read. In latin1 each byte becomes one character, so binary data can't hide a plain text.
    const stored = readFileSync(`${store.file}-wal`, "latin1") + readFileSync(store.file, "latin1");
    const seen = JSON.stringify([addresses.mock.calls.map(([address]) => address), stored]);
    addresses.mockRestore();
    // The first five characters are enough to find a code, even if it were stored without its
    // dashes. Request addresses are searched too, because servers and browsers often record them.
    for (const code of codes) expect(seen).not.toContain(code.slice(0, 5));
  });

  it("is needed after signing out", async () => {
    const page = browser.openPage();
    const { userId } = await page.signIn();
    const code = await link(page);
    const token = await browser.signOut();
    expect(browser.questions.at(-1)).toMatchObject({
      title: "Sign out",
      text: expect.stringMatching(/^If this isn't your player, sign out/),
      yes: "Sign out",
    });
    // The player's number must not stay in the cookies, because the next person at this browser
    // could see whose player it was.
    expect(JSON.stringify(browser.cookies)).not.toContain(`${userId}`);
    browser.typedTexts = [code];
    expect((await browser.openPage().signIn(token)).userId).toBe(userId);
    await browser.signOut();
    // From here on, the answer is that of another person, who has no code and chooses a new
    // player.
    browser.answer = false;
    for (const method of ["loginHwGuest", "loginHwGoogle"]) {
      browser.questions = [];
      const [, nextPlayer] = await browser.openPage().call(method);
      expect([userId, undefined], "the next person has no code").not.toContain(nextPlayer.userId);
      expect(browser.questions).toMatchObject([
        { text: expect.stringMatching(/code\? Ask the host/), yes: [HAVE_CODE], no: "New player" },
      ]);
      // Signs the new player out again, so that the second login method also starts with nobody
      // signed in.
      await browser.signOut();
    }
  });

  it("is also needed by a page that is still open after another tab has signed the player out", async () => {
    const page = browser.openPage();
    await page.signIn();
    await link(page);
    await browser.signOut();
    // Keeps the test page in place and only counts the restart. A page whose player has been
    // signed out must not hand out a code.
    const restart = vi.spyOn(host, "restart").mockReturnValue();
    await page.call("bindAccount", "google");
    expect(restart).toHaveBeenCalledOnce();
    restart.mockRestore();
  });

  it("isn't needed if the player goes back instead of signing out", async () => {
    const page = browser.openPage();
    const { userId } = await page.signIn();
    await link(page);
    browser.answer = false;
    // While this is stored, the game asks how to sign in.
    const leftAccountKey = "changeAccount_hwGoogle_flag";
    await vault.set(leftAccountKey, "{}");
    // The player answers no here. The flag must be cleared even so, as the next line checks.
    await browser.signOut();
    expect(vault.get(leftAccountKey), "the game asks nothing when it restarts").toBeUndefined();
    expect((await browser.openPage().signIn()).userId).toBe(userId);
  });

  it("is replaced by the customer service, which also says how to reach the host", async () => {
    vi.stubEnv("CONTACT", "games@school.example");
    // Registered before the first check, so the variable is reset even if the test fails.
    onTestFinished(() => void vi.unstubAllEnvs());
    const page = browser.openPage();
    const { userId } = await page.signIn();
    signUp(userId);
    browser.answer = false;
    page.app.call("", "ShowAIHelp", "");
    browser.answer = true;
    const oldCode = await link(page);
    page.app.call("", "ShowAIHelp", "");
    // A second tap creates no second code.
    const [, { authorCode }] = await page.call("ShowAIHelp", "");
    // The old code may still work for a moment after the response, so this polls until it is
    // refused.
    await vi.waitUntil(() => accounts.loginByCode(oldCode) === undefined);
    expect(accounts.isAuthor(userId, `${authorCode}`), "the game stays connected").toBe(true);
    const name = `${userId}`;
    expect(browser.questions).toMatchObject([
      { text: expect.stringMatching(/host/), code: "games@school.example" },
      { text: expect.stringContaining(name), yes: "New code" },
      { title: "Your sign-in code" },
      { text: expect.stringContaining(name), yes: "New code", code: "games@school.example" },
      { title: "Your sign-in code" },
    ]);
    // The code on the screen must be the one that the server accepts, even after two quick taps.
    expect([oldCode, getShownCode()].map((code) => accounts.loginByCode(code)?.userId)).toEqual([
      undefined,
      userId,
    ]);
  });

  it("isn't created if the player isn't signed in, or the server doesn't respond", async () => {
    const { call, signIn } = browser.openPage();
    // The first attempt comes before `signIn`, the second while requests fail. Both must end with
    // 1 and without a dialog, so the player never sees a code that doesn't work.
    const responses = [await call("bindAccount", "google")];
    await signIn();
    const send = vi.spyOn(net, "send").mockRejectedValue(new Error("error"));
    responses.push(await call("bindAccount", "google"));
    send.mockRestore();
    expect(responses).toEqual(Array(2).fill(["onBindResult", { code: 1, msg: "" }]));
    expect(browser.questions).toEqual([]);
  });
});
