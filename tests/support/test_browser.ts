import type { IncomingMessage, ServerResponse } from "node:http";
import type { Accounts, Login } from "#server/accounts";
import { Browser } from "#server/browser";

const DEFAULT_ADDRESS = "http://games.example:8080";

/** A browser without a page. It keeps cookies as a real one does. */
export class TestBrowser {
  /** `cookies` has the values by name. */
  constructor(readonly cookies: Record<string, string> = {}) {}

  /** Opens the game at this address. */
  visit(accounts: Accounts, address = DEFAULT_ADDRESS) {
    const { protocol, host, origin } = new URL(address);
    const sentCookies = Object.entries(this.cookies)
      .filter(([name]) => protocol === "https:" || !name.startsWith("__Secure-"))
      .map((cookie) => cookie.join("="));
    const request = { method: "POST", headers: { host, origin, cookie: sentCookies.join("; ") }, socket: {} };
    const setHeader = (_name: string, cookie: string) => {
      const [, name, value] = /^([^=]+)=([^;]*)/.exec(cookie) ?? [];
      this.cookies[name] = value;
    };
    return new Browser(request as IncomingMessage, { setHeader } as ServerResponse, "/", accounts);
  }

  signIn(accounts: Accounts, login: Login, address?: string) {
    // The first visit only sets the cookie.
    this.visit(accounts, address);
    this.visit(accounts, address).save(login, true);
  }

  signOut(accounts: Accounts, address?: string) {
    const browser = this.visit(accounts, address);
    if (browser.current) browser.save(browser.current, false);
  }
}
