/*
 * Sends real HTTP requests to the account service, and checks logins, the `set-cookie` header and
 * the addresses that it returns to pages. The tests share one service and its accounts, so a user
 * ID keeps the same password wherever it occurs. The last group also passes the server's response
 * through the client's own code, so both sides must agree on the address of the WebSocket.
 */
import { once } from "node:events";
import { readFileSync } from "node:fs";
import { request } from "node:http";
import { describe, expect, it } from "vitest";
import "#scripts/client_core/main";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { accounts, address, store } from "../support/account_service";
import { TestBrowser } from "../support/test_browser";

const LOGIN_PATH = "open/v6/user/LoginByUserIdPasswd";

/** Requests a path, and returns the response. `fetch` can't send a `Host` header. */
async function get(path: string, headers: Record<string, string> = {}) {
  const sent = request(new URL(path, address), { headers }).end();
  const [response] = await once(sent, "response");
  return JSON.parse(String(await response.toArray()));
}

it("refuses a wrong password, and doesn't store passwords", async () => {
  const login = (query: string) => get(`${LOGIN_PATH}?${query}`);
  expect((await login("userId=7&password=s3cret")).result.userId).toBe(7);
  expect(await login("userId=7&password=guess")).toEqual({ ret: 1, players: [] });
  // Plain objects inherit a property named `constructor`, so a lookup by user ID must not mistake
  // it for an account.
  expect(await login("userId=constructor&password=s3cret")).toEqual({ ret: 1, players: [] });
  // SQLite keeps recent writes in the file ending in `-wal` until a checkpoint, so the database
  // file alone could lack a password that was just stored.
  expect(readFileSync(`${store.file}-wal`, "utf8") + readFileSync(store.file, "utf8")).not.toContain(
    "s3cret",
  );
});

it("only lets the game's own page change its cookies", async () => {
  const path = address + LOGIN_PATH;
  accounts.login(5, "mine");
  const fields = `guest=known&code=${accounts.replaceCode(5)}`;
  const browser = new TestBrowser();
  const setsCookie = async (origin: string) =>
    (await browser.fetch(path, { method: "POST", body: fields, headers: { origin } })).headers.has(
      "set-cookie",
    );
  // Both requests send the same fields and differ only in their origin. Another port on the same
  // host already makes another origin.
  expect(await setsCookie(new URL(address).origin)).toBe(true);
  expect(await setsCookie("http://127.0.0.1:1")).toBe(false);
  const forger = new TestBrowser({ guest: "72.forged" });
  await forger.fetch(path, { method: "POST", body: "guest=new" });
  expect(accounts.hasAccount(72), "a forged cookie creates no account").toBe(false);
  // Requests for links and images have no origin.
  expect((await forger.fetch(`${path}?${fields}`)).headers.has("set-cookie")).toBe(false);
});

it.each([
  ["games.example:8080", "https", "https://games.example:8080/"],
  ["192.168.1.5", "http", "http://192.168.1.5/"],
  // Other devices can't open this name, but the address on which the server listens.
  ["localhost:8080", "http", "http://127.0.0.1:8080/"],
])("tells a page at %s by %s where other devices find the game", async (host, scheme, expected) => {
  // The request itself goes over plain HTTP, so the server can learn of https only from the
  // forwarded header, as behind a reverse proxy.
  const path = `${LOGIN_PATH}?userId=8&password=s3cret`;
  expect((await get(path, { host, "x-forwarded-proto": scheme })).result.address).toBe(expected);
});

describe("the address of the game server", () => {
  const requestServerInfo = (userId: number, headers?: Record<string, string>) => {
    // The code is that of user 8 whichever ID is requested, so a request for user 9 pairs an ID
    // with somebody else's code.
    const query = `user_id=${userId}&author_code=${accounts.login(8, "s3cret")?.authorCode}`;
    return get(`api/gloop/lobby/v1/get_server_info?${query}`, headers);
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
