/*
 * Checks what a browser remembers about several players and what it asks when one of them returns.
 * `playAsNew` signs in a new player and gives that player a name, and signing out leaves the
 * player in the list of the next question. The tests then read `browser.questions` to see who is
 * offered and in which order, and set `browser.answer` to choose. Others let tabs with different
 * players get in each other's way, or lose a response, and check that no player is lost or created
 * twice.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { host } from "#engine/host";
import { net } from "#engine/net";
import { packToBuffer } from "#server/store";
import { accounts, signUp, store } from "../support/account_service";
import { HAVE_CODE, PlayerBrowser } from "../support/player_browser";

describe("a browser that several players share", () => {
  let browser: PlayerBrowser;
  beforeEach(() => {
    browser = new PlayerBrowser();
  });

  /** Starts as a new player, whose name others see as soon as they have played. */
  async function playAsNew() {
    // If the browser asks who is playing, this answer picks "New player". It stays set afterwards,
    // so a test that wants another choice must set its own.
    browser.answer = false;
    const { userId } = await browser.openPage().signIn();
    signUp(userId);
    return userId;
  }

  it("offers each player without a sign-in code by name, and goes back to the last one", async () => {
    const first = await playAsNew();
    // The token from signing out leads straight back to the player who has just left, without a
    // question.
    const wayBack = await browser.signOut();
    expect(browser.questions, "signing out asks nothing").toEqual([]);
    expect((await browser.openPage().signIn(wayBack)).userId).toBe(first);
    await browser.signOut();
    const second = await playAsNew();
    expect(second).not.toBe(first);
    await browser.signOut();
    expect(browser.questions).toMatchObject([
      { text: "Who is playing?", yes: [`Player ${first}`, HAVE_CODE], no: "New player" },
    ]);
    browser.answer = `Player ${first}`;
    expect((await browser.openPage().signIn()).userId).toBe(first);
    // The list begins with the player who left last: the second player signed out after the first.
    expect(browser.questions.at(-1)?.yes).toEqual([`Player ${second}`, `Player ${first}`, HAVE_CODE]);
  });

  it("signs up one new player even if the first response is lost", async () => {
    await playAsNew();
    await browser.signOut();
    const { call, signIn } = browser.openPage();
    const login = vi.spyOn(accounts, "login");
    const { send } = net;
    vi.spyOn(net, "send").mockImplementation(async (...request) => {
      const oldCookies = { ...browser.cookies };
      const response = await send(...request);
      // Only the response to this request is lost. The server has already handled it, so the
      // browser gets its old cookies back and sees a timeout.
      if (!`${request[1]?.body}`.includes("guest=known")) return response;
      Object.assign(browser.cookies, oldCookies);
      throw new Error("timeout");
    });
    expect(await call("loginHwGuest")).toEqual(["onLoginResult", {}]);
    const [signedUpId] = login.mock.lastCall ?? [];
    vi.restoreAllMocks();
    // The second attempt must return the player that the server created the first time, not
    // another new one.
    expect((await signIn()).userId).toBe(signedUpId);
  });

  it("tells players of the same name apart by the time when they last played", async () => {
    // Times in seconds, one minute apart, so that the minutes alone tell the players apart.
    const lastSeen = [35, 36, 37].map((minutes) => Date.UTC(2027, 0, 1, 8, minutes) / 1000);
    for (const [index, name] of ["Max", "Max", "Mia"].entries()) {
      const userId = await playAsNew();
      store.putSummary(userId, name, packToBuffer({ name, lastSeen: lastSeen[index] }));
      await browser.signOut();
    }
    await playAsNew();
    // Mia's name is unique and needs no time. The order is by last game, latest first: Mia at
    // minute 37, then Max at 36 and Max at 35.
    expect(browser.questions.at(-1)?.yes).toEqual([
      "Mia",
      expect.stringMatching(/^Max \(.*:36.*\)$/),
      expect.stringMatching(/^Max \(.*:35.*\)$/),
      HAVE_CODE,
    ]);
  });

  it("asks before a guest's new code signs out another tab's player with a code", async () => {
    const guestTab = browser.openPage();
    const { userId } = await guestTab.signIn();
    signUp(38);
    // Another tab of this browser now belongs to player 38, who has a code, while `guestTab` still
    // shows the guest.
    await browser.signInElsewhere({ code: accounts.replaceCode(38) });
    const link = async () => (await guestTab.call("bindAccount", "google"))[1].code;
    browser.answer = false;
    // The result is 2 if the player declines. Then the guest gets no code, and player 38 stays
    // signed in.
    expect(await link()).toBe(2);
    expect(accounts.hasCode(userId)).toBe(false);
    expect((await browser.openPage().signIn()).userId).toBe(38);
    browser.answer = "Sign in";
    // The elements are evaluated in order, so the last question is read after `link` has ended.
    expect([await link(), browser.questions.at(-1)?.yes], "the player goes back").toEqual([2, "New code"]);
    expect((await browser.openPage().signIn()).userId).toBe(38);
    browser.answer = true;
    expect(await link()).toBe(0);
    expect((await browser.openPage().signIn()).userId).toBe(userId);

    const restart = vi.spyOn(host, "restart").mockReturnValue();
    onTestFinished(() => restart.mockRestore());
    // The guest's code is replaced outside this tab, which ends the tab's login. It must restart
    // instead of showing another code.
    accounts.replaceCode(userId);
    expect([await link(), restart.mock.calls.length], "the new page asks for the latest code").toEqual([
      2, 1,
    ]);
  });

  it("opens the player of a sign-in code instead, and asks again if there is none", async () => {
    const first = await playAsNew();
    await browser.signOut();
    signUp(34);
    browser.answer = HAVE_CODE;
    browser.typedTexts = [undefined, "wrong", accounts.replaceCode(34)];
    expect((await browser.openPage().signIn()).userId).toBe(34);
    const list = { yes: [`Player ${first}`, HAVE_CODE] };
    const code = { yes: "Sign in", no: "Back" };
    // The undefined text means going back, so the list comes again. The wrong code then repeats
    // only the code dialog, and the third text opens player 34.
    expect(browser.questions).toMatchObject([list, code, list, code, code]);
  });

  it("keeps both players if two tabs sign in at the same time", async () => {
    const ids = [180, 181];
    const signIn = (userId: number) =>
      browser.signInElsewhere({ userId: `${userId}`, password: signUp(userId).token });
    // Both sign-ins overlap on purpose. If each stored its own list of players, the later one
    // would erase the other's player.
    await Promise.all(ids.map(signIn));
    await browser.signOut();
    await browser.openPage().signIn();
    expect(browser.questions[0].yes).toEqual(["Player 181", "Player 180", HAVE_CODE]);
  });

  it("has room for a computer room's classes, and forgets those first who have hardly played", async () => {
    const ids = Array.from({ length: 102 }, (_, index) => 1040 + index);
    const newPlayers = [1045, 1141];
    for (const id of ids) {
      // Players 1045 and 1141 get a different second argument from the rest, for whom `undefined`
      // selects the default.
      const { token: password } = signUp(id, newPlayers.includes(id) ? 220101011 : undefined);
      await browser.signInElsewhere({ userId: `${id}`, password });
    }
    await browser.signOut();
    await browser.openPage().signIn();
    // Of the 102 players, 100 remain. Player 1045 goes although five others are older, then 1040
    // as the oldest. Player 1141 has hardly played either, but stays as the latest to sign in.
    const remembered = ids.filter((id) => id !== 1045 && id !== 1040).reverse();
    expect(browser.questions[0].yes).toEqual([...remembered.map((id) => `Player ${id}`), HAVE_CODE]);
  });
});
