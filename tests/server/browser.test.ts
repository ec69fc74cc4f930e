import { join } from "node:path";
import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { Accounts, type Login } from "#server/accounts";
import { packToBuffer, Store } from "#server/store";
import { createTemporaryFolder } from "../support/temporary_folder";
import { TestBrowser } from "../support/test_browser";

const GUEST_ID = 1;
const CODE_OWNER_ID = 2;

let folder: string;
let store: Store;
let accounts: Accounts;
let browser: TestBrowser;
let codeOwner: Login;

beforeEach(() => {
  folder = createTemporaryFolder();
  store = new Store(folder);
  accounts = new Accounts(store);
  browser = new TestBrowser();
  for (const id of [GUEST_ID, CODE_OWNER_ID]) {
    accounts.login(id, "s3cret");
    store.putSummary(id, `${id}`, packToBuffer({ name: `Player ${id}` }));
  }
  store.commit();
  codeOwner = accounts.loginByCode(accounts.replaceCode(CODE_OWNER_ID)) as Login;
  browser.signIn(accounts, accounts.login(GUEST_ID, "s3cret") as Login);
  browser.signIn(accounts, codeOwner);
});

/** Returns the IDs of the player who is signed in, and of those who can continue without a code. */
function getPlayers(address?: string, service = accounts) {
  const visit = browser.visit(service, address);
  return [visit.current?.userId, visit.listPlayers().map(({ userId }) => userId)];
}

it("finds a browser's players after the game has moved to another port, or has got or lost https", () => {
  const addresses = ["http://games.example", "https://games.example", "http://games.example:9000"];
  for (const address of addresses)
    expect(getPlayers(address)).toEqual([CODE_OWNER_ID, [CODE_OWNER_ID, GUEST_ID]]);
  browser.signOut(accounts, "https://games.example");
  for (const address of addresses) expect(getPlayers(address)).toEqual([undefined, [GUEST_ID]]);
});

it("adds the players who have come while the game had no https", () => {
  browser = new TestBrowser();
  accounts.login(3, "s3cret");
  store.putSummary(3, "3", packToBuffer({ name: "Player 3" }));
  browser.signIn(accounts, accounts.login(3, "s3cret") as Login, "https://games.example");
  expect(getPlayers("http://games.example"), "pages without https can't read the cookie").toEqual([
    undefined,
    [],
  ]);
  browser.signIn(accounts, accounts.login(GUEST_ID, "s3cret") as Login, "http://games.example");
  expect(getPlayers("https://games.example")).toEqual([3, [3, GUEST_ID]]);
});

it("signs in the right player, and nobody who has signed out since, if the host restores a copy", () => {
  const copyFolder = join(folder, "copy");
  store.copyTo(copyFolder);
  const copy = new Accounts(new Store(copyFolder));
  expect(getPlayers(undefined, copy)).toEqual([CODE_OWNER_ID, [CODE_OWNER_ID, GUEST_ID]]);
  browser.signOut(accounts);
  expect(getPlayers(undefined, copy)).toEqual([undefined, [GUEST_ID]]);
  browser.signIn(accounts, accounts.login(GUEST_ID, "s3cret") as Login);
  expect(getPlayers(undefined, copy)).toEqual([GUEST_ID, [GUEST_ID]]);
  browser.signOut(copy);
  expect(getPlayers(), "the host undoes it").toEqual([undefined, [GUEST_ID]]);
  // This player comes to another browser, which the copy doesn't know.
  browser = new TestBrowser();
  browser.signIn(accounts, codeOwner);
  expect(getPlayers(undefined, copy)).toEqual([CODE_OWNER_ID, [CODE_OWNER_ID]]);
  // An older version has signed them in, and its cookie stays.
  browser = new TestBrowser({
    [`8080-${accounts.databaseId}-guest`]: `${codeOwner.userId}.${codeOwner.token}`,
  });
  expect(getPlayers()).toEqual([CODE_OWNER_ID, [CODE_OWNER_ID]]);
  browser.signOut(accounts);
  expect(getPlayers(undefined, copy)).toEqual([undefined, []]);
});

it("remembers who has played in a restored copy, even after the host has undone it for a while", () => {
  const login = accounts.login(3, "s3cret") as Login;
  store.putSummary(3, "3", packToBuffer({ name: "Player 3" }));
  browser = new TestBrowser();
  browser.signIn(accounts, accounts.login(GUEST_ID, "s3cret") as Login);
  store.commit();
  const copyFolder = join(folder, "copy");
  store.copyTo(copyFolder);
  const copy = new Accounts(new Store(copyFolder));
  browser.signIn(accounts, login);
  browser.visit(copy).save(login, true);
  browser.signOut(accounts);
  expect(getPlayers(undefined, copy)).toEqual([undefined, [3, GUEST_ID]]);
});

it("keeps a browser's login if the host starts the game with another folder by mistake", () => {
  const otherAccounts = new Accounts(new Store());
  browser.signIn(otherAccounts, otherAccounts.login(5, "mine") as Login);
  expect(Object.keys(browser.cookies), "one cookie for each folder").toHaveLength(2);
  expect(getPlayers()).toEqual([CODE_OWNER_ID, [CODE_OWNER_ID, GUEST_ID]]);
});

it("asks who is playing if another computer has the same cookie, because its disk was copied", () => {
  const copy = new TestBrowser({ ...browser.cookies });
  copy.signIn(accounts, accounts.login(GUEST_ID, "s3cret") as Login);
  expect(getPlayers()).toEqual([undefined, [GUEST_ID]]);
  copy.signIn(accounts, codeOwner);
  expect(getPlayers(), "the same player uses both computers").toEqual([
    CODE_OWNER_ID,
    [CODE_OWNER_ID, GUEST_ID],
  ]);
});

it("signs players in and out even if the disk is full", () => {
  const errors = vi.spyOn(console, "error").mockReturnValue();
  vi.spyOn(store, "commit").mockImplementation(() => {
    throw new Error("the disk is full");
  });
  browser.signOut(accounts);
  expect(getPlayers()).toEqual([undefined, [GUEST_ID]]);
  browser.signIn(accounts, codeOwner);
  expect(getPlayers()).toEqual([CODE_OWNER_ID, [CODE_OWNER_ID, GUEST_ID]]);
  expect(errors).toHaveBeenCalled();
  vi.restoreAllMocks();
});

it("doesn't forget a player without a sign-in code because many others have signed in by theirs", () => {
  for (let id = 100; id < 200; id++) {
    accounts.login(id, "s3cret");
    browser.signIn(accounts, accounts.loginByCode(accounts.replaceCode(id)) as Login);
  }
  expect(getPlayers()).toEqual([199, [GUEST_ID]]);
});

it("renews the cookie each day, even after the clock was set back, because browsers delete old ones", () => {
  const start = clock.now();
  const daysWithCookie = [0, 1, 1.5, 900, 2].filter((day) => {
    vi.spyOn(clock, "now").mockReturnValue(start + day * TIME_ONE_DAY_MSEC);
    const visit = browser.visit(accounts);
    const [[name, cookie]] = Object.entries(browser.cookies);
    delete browser.cookies[name];
    visit.save(codeOwner, true);
    const isRenewed = name in browser.cookies;
    browser.cookies[name] ??= cookie;
    return isRenewed;
  });
  expect(daysWithCookie).toEqual([1, 900, 2]);
  vi.restoreAllMocks();
});
