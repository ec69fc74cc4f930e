import type { IncomingMessage } from "node:http";
import type { Accounts, Login } from "#server/accounts";
import { getRequestedPort } from "#server/client_address";

/** A browser's logins from the cookies of older versions. */
interface OlderLogins {
  /** Whether there are such cookies. Those of players who have signed out contain no login. */
  isFound: boolean;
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
 */
export function readOlderLogins(
  request: IncomingMessage,
  cookies: ReadonlyMap<string, string>,
  accounts: Accounts,
): OlderLogins {
  const ownCookies = [...cookies]
    .map(([name, value]) => {
      const [id, token = ""] = value.split(".");
      const login = { userId: Number(id), token };
      return { name, value, login: accounts.isToken(login.userId, token) ? login : undefined };
    })
    .filter(
      ({ name, login }) => name.includes(`-${accounts.databaseId}-`) || (login && OLD_NAMES.includes(name)),
    );
  const currentCookies = ownCookies.filter(({ name }) => name.endsWith("guest"));
  const cookieHere = currentCookies.find(({ name }) => name.startsWith(`${getRequestedPort(request)}-`));
  // Without a login at this port, the one at another port counts, because the host may have moved the game.
  const current = cookieHere?.login ?? currentCookies.find(({ login }) => login)?.login;
  return {
    isFound: ownCookies.length > 0,
    playerIds: ownCookies.flatMap(({ login }) => login?.userId ?? []),
    current: cookieHere?.value === SIGNED_OUT ? undefined : current,
  };
}
