import type { IncomingMessage, ServerResponse } from "node:http";
import type { Accounts, Login } from "#server/accounts";
import { Browser } from "#server/browser";

const DEFAULT_ADDRESS = "http://games.example:8080";

/** The real function, because a test may replace the global one. */
const { fetch } = globalThis;

/** A browser without a page. It keeps cookies as a real one does. */
export class TestBrowser {
  /** `cookies` has the values by name. */
  constructor(readonly cookies: Record<string, string> = {}) {}

  /** Sends a request as a page in this browser would. */
  async fetch(address: string, options: RequestInit = {}) {
    const headers = { cookie: this.getCookieHeader(address), ...options.headers };
    const response = await fetch(address, { ...options, headers });
    for (const cookie of response.headers.getSetCookie()) this.keepCookie(cookie);
    return response;
  }

  /** Opens the game at this address, without a network. */
  visit(accounts: Accounts, address = DEFAULT_ADDRESS) {
    const { host, origin } = new URL(address);
    const headers = { host, origin, cookie: this.getCookieHeader(address) };
    const request = { method: "POST", headers, socket: {} };
    const setHeader = (_name: string, cookie: string) => this.keepCookie(cookie);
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

  private getCookieHeader(address: string) {
    const sentCookies = Object.entries(this.cookies)
      .filter(([name]) => address.startsWith("https:") || !name.startsWith("__Secure-"))
      .map((cookie) => cookie.join("="));
    // Browsers also send the cookies of other pages at the same address.
    return ["theme=dark", ...sentCookies].join("; ");
  }

  /** `cookie` is the value of a `Set-Cookie` header. */
  private keepCookie(cookie: string) {
    const [, name, value] = /^([^=]+)=([^;]*)/.exec(cookie) ?? [];
    this.cookies[name] = value;
  }
}
