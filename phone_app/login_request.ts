/*
 * What the page and the account service (`server/login_service.ts`) tell each other at a login.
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
   * opens the browser's player, or a new one at the first visit. Without this field, the browser doesn't remember the
   * login. Its name is from a time with more ways to sign in.
   */
  guest?: "known" | "link" | "new";
  userId?: string;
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
