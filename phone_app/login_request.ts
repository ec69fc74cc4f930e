/*
 * What the page and the account service (`server/login_service.ts`) send each other at a login.
 */

/** Why the account service refuses a login. */
export enum Refusal {
  /** The password or sign-in code is wrong, the login has ended, or the page has to ask who is playing. */
  Unknown = 1,
  /** The page has to ask the player whether to go on, and then repeats the login. */
  Question = 3,
}

/** Fields of a login request. */
export interface LoginFields {
  /**
   * "known" opens exactly the named player. "link" does so, too, with a code from the page's address. "new" otherwise
   * opens the tab's player, or the browser's latest one in a new tab, or a new one at the first visit. Without this
   * field, the browser doesn't remember the login. Its name is from a time with more ways to sign in.
   */
  guest?: "known" | "link" | "new";
  userId?: string;
  /**
   * ID of the tab's latest player, or "0" once they have signed out. Undefined in a new tab. So two players can each have
   * a tab, and keep it when it reloads.
   */
  tabPlayerId?: string;
  /** Only needed if the browser can't prove the login by its cookie. */
  password?: string;
  /** A sign-in code, in place of the user ID and the password. */
  code?: string;
  /** Set to create a new sign-in code. */
  newCode?: "1";
  /** Set to sign the player out. */
  leave?: "1";
  /** Set once the player has agreed to what `Refusal.Question` asks. */
  agreed?: "1";
}

/** Response to a login. Without a user ID if the service refuses it. */
export interface LoginResponse {
  userId?: number;
  ret?: Refusal;
  /** Replaces the password at later logins. */
  token?: string;
  /** Proves to the game server which user the client is. */
  authorCode?: string;
  /** Name of the player that the login opens. Empty before their first game. */
  name?: string;
  /** ID of a linked account: the player's own ID if they have a sign-in code. If it is empty, the game offers to link one. */
  snsId?: string;
  /** New code that opens the player on any device. */
  signInCode?: string;
  /** Address at which other devices find the game. */
  address?: string;
  /** How players reach the host of the game. Undefined if the host hasn't set it. */
  contact?: string;
  /** Whether the service has known before this login that the player belongs to this browser. */
  isRemembered?: boolean;
  /**
   * Players who can continue in this browser without a sign-in code, with the time in seconds when they were last
   * online. Only set with `Refusal.Unknown`.
   */
  players?: { userId: number; name: string; lastSeen: number }[];
  /** ID of the browser's player, if there is one. Only set with `Refusal.Question`. */
  lastId?: number;
  /** Name of that player, if only a sign-in code would open them again. */
  lastName?: string;
}
