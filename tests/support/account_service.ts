import { afterAll, beforeAll, vi } from "vitest";
import { type Purchase, serveAccounts } from "#server/account_service";
import { type Account, Accounts } from "#server/accounts";
import { WebServer } from "#server/http";
import { packToBuffer, Store } from "#server/store";
import { createTemporaryFolder } from "./temporary_folder";

// An account service that runs as long as the tests of a file.

export const store = new Store(createTemporaryFolder());
export const accounts = new Accounts(store);
/** Address of the service. Ends with a slash. */
export let address: string;

/** Gives the player what they have bought. Returns true unless a test changes that. */
export const credit = vi.fn((_purchase: Purchase) => true);
/** Whether the player has been notified of all bought items. Returns true unless a test changes that. */
export const hasReceivedAll = vi.fn(async (_userId: number) => true);

const webServer = new WebServer();

beforeAll(async () => {
  serveAccounts(webServer, accounts, credit, hasReceivedAll);
  address = `http://127.0.0.1:${await webServer.listen(0, "127.0.0.1")}/`;
});

afterAll(() => {
  webServer.server.closeAllConnections();
  webServer.server.close();
});

let lastSeen = 0;

/** Creates a player who has reached this stage, by default one with hours of play. */
export function signUp(userId: number, stage = 220102011) {
  const name = `Player ${userId}`;
  store.putSummary(userId, name, packToBuffer({ name, stage, lastSeen: ++lastSeen }));
  store.commit();
  return accounts.login(userId, "s3cret") as Account;
}
