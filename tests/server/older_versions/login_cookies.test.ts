import { beforeEach, expect, it } from "vitest";
import { Accounts, type Login } from "#server/accounts";
import { Store } from "#server/store";
import { TestBrowser } from "../../support/test_browser";

const GUEST_ID = 1;
const CODE_OWNER_ID = 2;

let accounts: Accounts;
/** Values of the cookies that older versions have set. */
let guest: string;
let codeOwner: string;

beforeEach(() => {
  accounts = new Accounts(new Store());
  guest = format(accounts.login(GUEST_ID, "s3cret"));
  accounts.login(CODE_OWNER_ID, "s3cret");
  codeOwner = format(accounts.loginByCode(accounts.replaceCode(CODE_OWNER_ID)));
});

const format = (login?: Login) => `${login?.userId}.${login?.token}`;

/** Adds this game's ID to the names of cookies, such as "8080-guest". */
const addGameId = (cookies: Record<string, string>) =>
  Object.fromEntries(
    Object.entries(cookies).map(([name, value]) => [name.replace("-", `-${accounts.databaseId}-`), value]),
  );

it.each<[situation: string, cookies: () => Record<string, string>, currentId?: number]>([
  ["the player", () => ({ "8080-guest": codeOwner, "8080-1": guest }), CODE_OWNER_ID],
  ["the player of the first versions", () => ({ guest: codeOwner, google: guest }), CODE_OWNER_ID],
  [
    "the player after a move from another port",
    () => ({ "80-guest": codeOwner, "80-1": guest }),
    CODE_OWNER_ID,
  ],
  ["nobody who has signed out", () => ({ "8080-guest": "left", "80-guest": codeOwner, "8080-1": guest })],
  [
    "the player who has signed in at the other port since",
    () => ({ "8080-guest": "moved", "80-guest": codeOwner, "80-1": guest }),
    CODE_OWNER_ID,
  ],
])("signs in %s", (_, getCookies, currentId) => {
  const cookies = addGameId(getCookies());
  const browser = new TestBrowser({ ...cookies });
  const visit = browser.visit(accounts);
  expect(visit.current?.userId).toEqual(currentId);
  expect(visit.isFirstVisit).toBe(false);
  expect(visit.find(GUEST_ID)?.userId).toBe(GUEST_ID);
  expect(browser.cookies, "the host may go back to the older version").toMatchObject(cookies);
});

it("ignores these cookies once somebody has played since the update, because other pages can set them", () => {
  const browser = new TestBrowser(addGameId({ "8080-guest": codeOwner }));
  const getCurrentId = () => browser.visit(accounts).current?.userId;
  expect(getCurrentId()).toBe(CODE_OWNER_ID);
  browser.signIn(accounts, accounts.login(GUEST_ID, "s3cret") as Login);
  const stranger = format(accounts.login(3, "s3cret"));
  for (const cookie of [codeOwner, stranger, "left"]) {
    Object.assign(browser.cookies, addGameId({ "8080-guest": cookie }));
    expect(getCurrentId()).toBe(GUEST_ID);
  }
  browser.signOut(accounts);
  expect(getCurrentId()).toBeUndefined();
});
