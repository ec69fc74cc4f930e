import { createHash } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { Accounts, Login } from "#server/accounts";
import { getRequestedPort } from "#server/client_address";

/** What the cookies of older versions say about a browser. */
interface OlderLogins {
  /** Short hashes of all cookies that the browser has ever sent. */
  marks: string[];
  /** IDs of the players who have played in the browser. */
  playerIds: number[];
  /** The login of the player who is signed in. */
  current?: Login;
}

/** Names of the cookies from before 2027: one for each way to sign in. */
const OLD_NAMES = ["guest", "google", "facebook"];
/** Value of the signed-in player's cookie after they have signed out. */
const SIGNED_OUT = "left";

/**
 * Reads the logins that browsers have from versions before 2 January 2027. These kept a cookie for each player, and one
 * more for the player who was signed in. A name such as "8080-1a2b3c4d-guest" contains the port, the database's ID and
 * the player's ID, or "guest" for the player who was signed in. The cookies stay as they are, so that the host can go
 * back to such a version.
 *
 * Returns undefined if all cookies are known by their marks. Otherwise an older version has run since the last visit.
 */
export function readOlderLogins(
  request: IncomingMessage,
  cookies: ReadonlyMap<string, string>,
  accounts: Accounts,
  knownMarks: readonly string[] = [],
): OlderLogins | undefined {
  const { databaseId } = accounts;
  const ownCookies = [...cookies].filter(
    ([name]) => OLD_NAMES.includes(name) || name.includes(`-${databaseId}-`),
  );
  const marks = new Set([...knownMarks, ...ownCookies.map(createMark)]);
  if (marks.size === knownMarks.length) return undefined;
  const logins = ownCookies.flatMap(([name, value]) => {
    const [id, token = ""] = value.split(".");
    return accounts.isToken(Number(id), token) ? [{ name, userId: Number(id), token }] : [];
  });
  const currentName = `${getRequestedPort(request)}-${databaseId}-guest`;
  // Without a login at this port, the one at another port counts, because the host may have moved the game.
  const current =
    logins.find(({ name }) => name === currentName) ?? logins.find(({ name }) => name.endsWith("guest"));
  return {
    marks: [...marks],
    playerIds: logins.map(({ userId }) => userId),
    current: cookies.get(currentName) === SIGNED_OUT ? undefined : current,
  };
}

const createMark = (cookie: [name: string, value: string]) =>
  createHash("sha256").update(cookie.join("=")).digest("base64url").slice(0, 8);
